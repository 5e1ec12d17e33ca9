import { DestroyRef, Directive, computed, effect, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { CalendarRange } from '../models/calendar.model';
import { TimeWanted } from '../models/time-wanted.model';
import { AvailabilityService } from '../product/availability.service';
import { CardChoice } from '../product/checkbox-card.base';
import { CoreEnvironment } from '../settings/core-environment';
import { Modals } from '../shell/modals';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dayjs, Dayjs, nowAt } from '../util/date';
import { orderingFailure } from '../util/ordering-failure';
import { isSameOffer, OrderDay } from './order-day.model';
import { buildOrderDays } from './order-slots';
import { linesNamedIn } from './refused-lines';
import { TimeChoice, TimeWantedService } from './time-wanted.service';

/** A later time, as far as it is chosen. */
export interface Slot {
  day?: OrderDay;
  time?: Dayjs;
}

const wheel = () => import('./wheel-picker.component').then((file) => file.WheelPickerComponent);

/**
 * When the guest wants the food: as soon as possible, or later at a time of the restaurant's hours. Each choice goes into
 * the basket at once, and what else happens to the basket shows here.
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

  /** Why a time must be chosen again. */
  readonly errMessage = input<string | null>(null);
  /** Told whether there is a choice that can be ordered with. */
  readonly setValidationStatus = input<((valid: boolean) => void) | null>(null);
  readonly valueChanged = output<true>();

  readonly basket = computed(() => this.state().basket);
  readonly location = computed(() => this.basket()?.restaurant ?? this.state().selectedLocation);
  /** For what is picked up, and for what is delivered. */
  readonly businessHours = computed(() => this.rangesOf(this.basket()?.getCalendarKey()));
  readonly deliveryHours = computed(() => {
    const location = this.location();
    return location?.canDeliver() ? this.rangesOf(location.getDeliveryMode()) : null;
  });
  readonly dropdownDates = computed(() => this.getAcceptableOrderDates(), { equal: isSameOffer });

  /** The platform has said no to this very basket. */
  private readonly asapIsRefused = linkedSignal({ source: this.basket, computation: () => false });
  readonly asapIsAvailable = computed(() => {
    const mustWait = CoreEnvironment.deliveryMustBeAdvance && this.basket()?.isInHouseDelivery();
    return !mustWait && !this.asapIsRefused() && this.asapIsPossible();
  });
  readonly choice = computed<TimeChoice>(() => (this.asapIsAvailable() ? this.wanted.choice() : 'later'));
  readonly asapChecked = computed(() => this.choice() === 'asap');
  readonly laterChecked = computed(() => this.choice() === 'later');
  /** What the guest has chosen since the last change of the basket. */
  protected readonly chosen = linkedSignal<unknown, Slot | null>({ source: this.basket, computation: () => null });
  /** The guest's choice, else the time of the basket, as long as it is on offer. */
  protected readonly slot = computed(() => this.findSlot(this.dropdownDates()));
  /** Whether the choice can be ordered with. */
  readonly isValid = computed(() => this.asapChecked() || !!this.slot().time);

  constructor() {
    const basketId = computed(() => this.location() && this.basket()?.id);
    effect(() => {
      if (basketId()) untracked(() => this.begin());
    });
    effect(() => {
      const [isValid, tell] = [this.isValid(), this.setValidationStatus()];
      this.slot();
      untracked(() => {
        tell?.(isValid);
        this.valueChanged.emit(true);
      });
    });
  }

  /**
   * Sees to it that the basket has what is chosen. False when the platform refuses, which is told here, or when the guest
   * changes the choice meanwhile. ASAP has been on its way since it was tapped.
   */
  async confirm(): Promise<boolean> {
    const choice = this.choice();
    if (choice === 'later') await this.updateDeliveryTimeInBasket()?.catch(() => undefined);
    return (await this.wanted.isTaken) && choice === this.choice();
  }

  /** One of the two cards has been tapped. */
  changed({ value, checked }: CardChoice): void {
    const isAsap = (value === 'asap') === checked;
    if (isAsap && (checked || this.asapIsAvailable())) this.changeBasketToASAP();
    else this.transitionToUnselectedTime();
  }

  /** Puts the chosen time into the basket; nothing without one. A refusal is told here, and passed on. */
  updateDeliveryTimeInBasket(): Promise<void> | undefined {
    const { time } = this.slot();
    if (!time) return undefined;
    const writing = this.writeTime(time);
    this.wanted.isTaken = writing.then(
      () => true,
      () => false,
    );
    return writing;
  }

  /** Lets the guest turn a wheel of the days, or of the times of the chosen day. */
  async showPicker(part: keyof Slot): Promise<void> {
    const current = this.slot()[part];
    // Keeps the list that the guest sees, because times may pass while the wheel is open.
    const slots = this.slotsFor(part);
    if (!slots.length) return;
    const options = slots.map(({ day, time }) => time?.format('h:mm A') ?? day!.label);
    const chosen = slots.findIndex((slot) => slot[part] === current);
    const index = await this.modals.ask<number>(wheel, {
      label: `Select a ${part}`,
      props: { options, selected: Math.max(chosen, 0) },
      cssClass: 'sheet',
    });
    if (index !== undefined) await this.choose(slots[index]);
  }

  protected handlePickerSelection(index: number, part: keyof Slot): Promise<void> {
    return this.choose(this.slotsFor(part)[index]);
  }

  protected getAcceptableOrderDates(): OrderDay[] {
    const [basket, location] = [this.basket(), this.location()];
    if (!basket || !location) return [];
    const now = nowAt();
    const soonest = now.startOf('minute').add(basket.leadtimeestimateminutes ?? 0, 'minute');
    // Computed when the basket was read, which may be long ago.
    const ready = basket.getEarliestReadyTime();
    return buildOrderDays({
      ranges: basket.isPickup() ? this.businessHours() : this.deliveryHours(),
      restaurant: location,
      earliest: soonest.isAfter(ready) ? soonest : ready,
      now,
      wanted: basket.timewanted,
      notToday: CoreEnvironment.deliveryMustBeAdvance && basket.isInHouseDelivery(),
    });
  }

  /** What to begin with when the basket has no time. */
  protected proposedSlot([day]: OrderDay[]): Slot {
    return { day, time: day?.times[0] };
  }

  /** Open, and the kitchen has caught up since it refused an order for its volume. */
  protected asapIsPossible(): boolean {
    const busyUntil = this.state().orderVolumeErrorMoment;
    return this.availability.checkStoreIsOpen(this.location()) && (!busyUntil || dayjs(busyUntil).isBefore(nowAt()));
  }

  protected changeBasketToASAP(): void {
    this.wanted.choice.set('asap');
    this.wanted.isTaken = this.actions.setAsap().then(
      () => true,
      (failure) => {
        if (orderingFailure(failure).num === null || this.actions.isBasketUnsure()) return this.keepChoice(failure);
        this.changeBasketToASAPFail();
        return false;
      },
    );
  }

  /** The platform forbids it: the guest has to choose a time. */
  protected changeBasketToASAPFail(): void {
    this.asapIsRefused.set(true);
    this.transitionToUnselectedTime();
  }

  protected transitionToUnselectedTime(): void {
    this.wanted.choice.set('later');
  }

  /** The picker is new, or the basket is another one. */
  protected begin(): void {
    if (this.asapChecked()) this.changeBasketToASAP();
  }

  /** Offers to take out what the message names; without such products there is nothing to choose. */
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

  /** What the guest can choose: a day, or a time of the chosen day. */
  private slotsFor(part: keyof Slot): Slot[] {
    if (part === 'day') return this.dropdownDates().map((day) => ({ day }));
    const { day } = this.slot();
    return day?.times.map((time) => ({ day, time })) ?? [];
  }

  private async choose(slot: Slot): Promise<void> {
    this.chosen.set(slot);
    await this.updateDeliveryTimeInBasket()?.catch(() => undefined);
  }

  private async removeLines(lines: BasketProduct[]): Promise<void> {
    try {
      for (const line of lines) await this.actions.deleteFromBasket(line);
    } catch (failure) {
      void this.showError(orderingFailure(failure).message);
    }
  }

  /** Nobody has said no, and the basket has the time that it had. */
  private keepChoice(failure: unknown): boolean {
    const isAsap = this.wanted.giveUpChoice() === 'asap';
    if (!isAsap) void this.showError(orderingFailure(failure).message);
    return isAsap;
  }

  private async writeTime(time: Dayjs): Promise<void> {
    const [year, month, day, hour, minute] = [time.year(), time.month() + 1, time.date(), time.hour(), time.minute()];
    try {
      await this.wanted.timeWanted(new TimeWanted({ year, month, day, hour, minute }));
    } catch (failure) {
      this.transitionToUnselectedTime();
      this.chosen.set(null); // what was refused must not look chosen
      void this.showError(orderingFailure(failure).message);
      throw failure;
    }
  }

  private rangesOf(type = 'business'): CalendarRange[] | null | undefined {
    const location = this.location();
    return (location?.getHours(type) ?? location?.getBusinessHours())?.ranges;
  }

  // For other brands.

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
