import { DestroyRef, Directive, computed, effect, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { CalendarRange } from '../models/calendar.model';
import { TimeWanted } from '../models/time-wanted.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { CardChoice } from '../product/checkbox-card.base';
import { CoreEnvironment } from '../settings/core-environment';
import { Modals } from '../shell/modals';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dayjs, Dayjs, nowAt } from '../util/date';
import { orderingFailure } from '../util/ordering-failure';
import { offeredDays, orderHours } from './later-time';
import { isSameOffer, OrderDay } from './order-day.model';
import { linesNamedIn } from './refused-lines';
import { TimeChoice, TimeWantedService } from './time-wanted.service';

/** The day and the time of a scheduled order, as far as they are known. */
export interface Slot {
  day?: OrderDay;
  time?: Dayjs;
}

const wheel = () => import('./wheel-picker.component').then((file) => file.WheelPickerComponent);

/**
 * The choice of the order's time: as soon as possible, or later in the restaurant's hours. Saves ASAP or a chosen time
 * in the basket at once, and shows other changes of the basket.
 */
@Directive()
export abstract class TimeSelectionBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly availability = inject(AvailabilityService);
  protected readonly destroyRef = inject(DestroyRef);
  protected readonly wanted = inject(TimeWantedService);
  private readonly modals = new Modals();

  /** Why the guest must choose a time again. */
  readonly errMessage = input<string | null>(null);
  /** Called with whether the guest can order with the current choice. */
  readonly setValidationStatus = input<((valid: boolean) => void) | null>(null);
  readonly valueChanged = output<true>();

  readonly basket = computed(() => this.state().basket);
  readonly location = computed(() => this.basket()?.restaurant ?? this.state().selectedLocation);
  readonly businessHours = computed(() => {
    const [basket, location] = [this.basket(), this.location()];
    return basket && location && orderHours(location, basket);
  });
  readonly dropdownDates = computed(() => this.getAcceptableOrderDates(), { equal: isSameOffer });

  /** Whether the platform has refused ASAP since the last change of the basket. */
  private readonly asapIsRefused = linkedSignal({ source: this.basket, computation: () => false });
  readonly asapIsAvailable = computed(() => {
    const mustWait = CoreEnvironment.deliveryMustBeAdvance && this.basket()?.isInHouseDelivery();
    return !mustWait && !this.asapIsRefused() && this.asapIsPossible();
  });
  readonly choice = computed<TimeChoice>(() => (this.asapIsAvailable() ? this.wanted.choice() : 'later'));
  readonly asapChecked = computed(() => this.choice() === 'asap');
  readonly laterChecked = computed(() => this.choice() === 'later');
  /** The day and time chosen since the last change of the basket. */
  protected readonly chosen = linkedSignal<unknown, Slot | null>({ source: this.basket, computation: () => null });
  /** The chosen day and time, or else those of the basket. If there is no such day, the proposed ones. */
  protected readonly slot = computed(() => this.findSlot(this.dropdownDates()));
  /** Whether the guest can order with the current choice. */
  readonly isValid = computed(() => this.asapChecked() || !!this.slot().time);

  constructor() {
    const basketId = computed(() => this.location() && this.basket()?.id);
    effect(() => {
      if (basketId()) untracked(() => this.begin());
    });
    effect(() => {
      const [isValid, setStatus] = [this.isValid(), this.setValidationStatus()];
      this.slot();
      untracked(() => {
        setStatus?.(isValid);
        this.valueChanged.emit(true);
      });
    });
  }

  /**
   * Saves the chosen time in the basket. For ASAP, only waits for the earlier request. Returns `false` after a failure,
   * or if the choice has changed meanwhile.
   */
  async confirm(): Promise<boolean> {
    const choice = this.choice();
    if (choice === 'later') await this.updateDeliveryTimeInBasket()?.catch(() => undefined);
    return (await this.wanted.isAccepted) && choice === this.choice();
  }

  /** Handles the choice of ASAP or a later time. */
  changed({ value, checked }: CardChoice): void {
    const isAsap = (value === 'asap') === checked;
    if (isAsap && (checked || this.asapIsAvailable())) this.changeBasketToASAP();
    else this.transitionToUnselectedTime();
  }

  /** Saves the shown time in the basket, if there is one. Shows a failure, and then rejects. */
  updateDeliveryTimeInBasket(): Promise<void> | undefined {
    const { time } = this.slot();
    if (!time) return undefined;
    const writing = this.writeTime(time);
    this.wanted.isAccepted = writing.then(
      () => true,
      () => false,
    );
    return writing;
  }

  /** Opens a wheel with the days, or with the times of the chosen day. */
  async showPicker(part: keyof Slot): Promise<void> {
    const current = this.slot()[part];
    // Keeps the list that the guest sees, because times may pass while the wheel is open.
    const slots = this.slotsFor(part);
    if (!slots.length) return;
    const options = slots.map(({ day, time }) => time?.format('h:mm A') ?? day!.label);
    const chosen = slots.findIndex((slot) => slot[part] === current);
    const index = await this.modals.ask<number>(wheel, {
      label: `Select a ${part}`,
      props: { label: part === 'day' ? 'Day' : 'Time', options, selected: Math.max(chosen, 0) },
      cssClass: 'sheet',
    });
    if (index !== undefined) await this.handlePickerSelection(index, part, slots);
  }

  /** Handles the guest's choice in a wheel or a list. `slots` are its options, by default the current ones. */
  protected async handlePickerSelection(index: number, part: keyof Slot, slots = this.slotsFor(part)): Promise<void> {
    this.chosen.set(slots[index]);
    await this.updateDeliveryTimeInBasket()?.catch(() => undefined);
  }

  protected getAcceptableOrderDates(): OrderDay[] {
    const [basket, location] = [this.basket(), this.location()];
    return basket && location ? offeredDays(location, basket) : [];
  }

  /** Returns the day and the time to show if no available day is chosen. */
  protected proposedSlot([day]: OrderDay[]): Slot {
    return { day, time: day?.times[0] };
  }

  /** Whether the restaurant is open at the basket's time, and no longer too busy for ASAP orders. */
  protected asapIsPossible(): boolean {
    const busyUntil = this.state().orderVolumeErrorMoment;
    return this.availability.checkStoreIsOpen(this.location()) && (!busyUntil || dayjs(busyUntil).isBefore(nowAt()));
  }

  protected changeBasketToASAP(): void {
    this.wanted.choice.set('asap');
    this.wanted.isAccepted = this.actions.setAsap().then(
      () => true,
      (failure) => {
        if (orderingFailure(failure).num === null || this.actions.isBasketUnsure()) return this.keepChoice(failure);
        this.changeBasketToASAPFail();
        return false;
      },
    );
  }

  /** After the platform has refused ASAP, the guest must choose a time. */
  protected changeBasketToASAPFail(): void {
    this.asapIsRefused.set(true);
    this.transitionToUnselectedTime();
  }

  protected transitionToUnselectedTime(): void {
    this.wanted.choice.set('later');
  }

  /** Requests ASAP if it is selected. Called when the selection opens, and for each new basket. */
  protected begin(): void {
    if (this.asapChecked()) this.changeBasketToASAP();
  }

  /** Shows the message. If it names products of the basket, offers to remove them. */
  protected async showError(message: string): Promise<void> {
    if (this.destroyRef.destroyed) return;
    const lines = linesNamedIn(message, this.state().basket?.products ?? []);
    const words = { title: 'Alert', text: message };
    if (!lines.length) await tellGuest(this.actions, { ...words, button: 'Okay', ionAlert: true });
    else if (await askGuest(this.actions, { ...words, button: 'Remove', closeButton: 'Okay' })) {
      await this.removeLines(lines);
    }
  }

  private findSlot(days: OrderDay[]): Slot {
    const { day: chosen, time } = this.chosen() ?? { time: this.basket()?.timewanted };
    const date = time ?? chosen?.day;
    const day = date && days.find((offered) => offered.day.isSame(date, 'day'));
    if (!day) return this.proposedSlot(days);
    return { day, time: day.times.find((offered) => time && offered.isSame(time, 'minute')) };
  }

  /** Returns the options of a wheel: the days, or the times of the chosen day. */
  private slotsFor(part: keyof Slot): Slot[] {
    if (part === 'day') return this.dropdownDates().map((day) => ({ day }));
    const { day } = this.slot();
    return day?.times.map((time) => ({ day, time })) ?? [];
  }

  private async removeLines(lines: BasketProduct[]): Promise<void> {
    try {
      for (const line of lines) await this.actions.deleteFromBasket(line);
    } catch (failure) {
      void this.showError(orderingFailure(failure).message);
    }
  }

  /** After a failure without a clear refusal, shows the basket's time again. Returns whether that is ASAP. */
  private keepChoice(failure: unknown): boolean {
    const isAsap = this.wanted.resetChoice() === 'asap';
    if (!isAsap) void this.showError(orderingFailure(failure).message);
    return isAsap;
  }

  private async writeTime(time: Dayjs): Promise<void> {
    const [year, month, day, hour, minute] = [time.year(), time.month() + 1, time.date(), time.hour(), time.minute()];
    try {
      await this.wanted.timeWanted(new TimeWanted({ year, month, day, hour, minute }));
    } catch (failure) {
      this.transitionToUnselectedTime();
      this.chosen.set(null); // a refused time must not look chosen
      void this.showError(orderingFailure(failure).message);
      throw failure;
    }
  }

  // For other brands.

  get deliveryHours(): CalendarRange[] | null | undefined {
    const location = this.location();
    if (!location?.canDeliver()) return null;
    return (location.getHours(location.getDeliveryMode()) ?? location.getBusinessHours())?.ranges;
  }

  get dateForm(): { value: Slot } {
    return { value: this.slot() };
  }

  inASAPMode(): boolean {
    return this.asapChecked();
  }

  inLaterMode(): boolean {
    return this.laterChecked();
  }
}
