import { DestroyRef, Directive, OnInit, afterNextRender, computed, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { combineLatest } from 'rxjs';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { CalendarRange } from '../models/calendar.model';
import { Restaurant } from '../models/restaurant.model';
import { TimeWanted } from '../models/time-wanted.model';
import { AvailabilityService } from '../product/availability.service';
import { CardChoice } from '../product/checkbox-card.base';
import { CoreEnvironment } from '../settings/core-environment';
import { Modals } from '../shell/modals';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dayjs, Dayjs } from '../util/date';
import { orderingFailure } from '../util/ordering-failure';
import { OrderDay } from './order-day.model';
import { buildOrderDays } from './order-slots';
import { linesNamedIn } from './unavailable-lines';

type TimeChoice = 'asap' | 'later';
/** What is chosen of a later time. */
type Part = 'day' | 'time';

const wheel = () => import('./wheel-picker.component').then((file) => file.WheelPickerComponent);

/**
 * When the guest wants the food: as soon as possible, or later at a time of the restaurant's hours. Each choice goes into
 * the basket at once, and what else happens to the basket shows here.
 */
@Directive()
export abstract class TimeSelectionBase implements OnInit {
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  protected readonly availability = inject(AvailabilityService);
  protected readonly destroyRef = inject(DestroyRef);
  private readonly modals = new Modals();

  /** Why a time must be chosen again. */
  readonly errMessage = input<string | null>(null);
  /** Told whether there is a choice that can be ordered with. */
  readonly setValidationStatus = input<((valid: boolean) => void) | null>(null);
  readonly valueChanged = output<true>();

  basket?: Basket | null;
  location?: Restaurant | null;
  asapIsAvailable = true;
  /** For what is picked up, and for what is delivered. */
  businessHours?: CalendarRange[] | null;
  deliveryHours?: CalendarRange[] | null;
  dropdownDates: OrderDay[] = [];
  readonly dateForm = new FormGroup({
    day: new FormControl<OrderDay | null>(null),
    time: new FormControl<Dayjs | null>(null),
  });

  readonly choice = signal<TimeChoice | null>(null);
  private readonly time = toSignal(this.dateForm.controls.time.valueChanges);
  /** Whether the choice can be ordered with. */
  readonly isValid = computed(() => this.choice() === 'asap' || (this.choice() === 'later' && !!this.time()));

  /** Whether the platform has taken the last wish for ASAP. */
  protected asapIsTaken = Promise.resolve(true);
  private begunFor?: string;

  constructor() {
    afterNextRender(() => this.tell());
  }

  ngOnInit(): void {
    const { day, time } = this.dateForm.controls;
    day.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => time.setValue(null));
    time.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.tell());
    combineLatest([this.selectors.basket, this.selectors.selectedLocation])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([basket, selected]) => this.follow(basket, basket?.restaurant ?? selected));
  }

  get asapChecked(): boolean {
    return this.choice() === 'asap';
  }

  get laterChecked(): boolean {
    return this.choice() === 'later';
  }

  /**
   * Sees to it that the basket has what is chosen. False when the platform refuses, which is told here, or when the guest
   * changes the choice meanwhile. ASAP has been on its way since it was tapped.
   */
  async confirm(): Promise<boolean> {
    const choice = this.choice();
    const isTaken = await (choice === 'later' ? this.laterIsTaken() : this.asapIsTaken);
    return isTaken && choice === this.choice();
  }

  /** One of the two cards has been tapped. */
  changed({ value, checked }: CardChoice): void {
    const isAsap = (value === 'asap') === checked;
    if (isAsap && (checked || this.asapIsAvailable)) this.changeBasketToASAP();
    else this.transitionToUnselectedTime();
  }

  /** Puts the chosen time into the basket; nothing without one. A refusal is told here, and passed on. */
  updateDeliveryTimeInBasket(): Promise<void> | undefined {
    const { time } = this.dateForm.value;
    return time ? this.writeTime(time) : undefined;
  }

  /** Lets the guest turn a wheel of the days, or of the times of the chosen day. */
  async showPicker(part: Part): Promise<void> {
    const { day, time } = this.dateForm.value;
    const options =
      part === 'day'
        ? this.dropdownDates.map(({ label }) => label)
        : (day?.times.map((slot) => slot.format('h:mm A')) ?? []);
    if (!options.length) return;
    const chosen = part === 'day' ? this.dropdownDates.indexOf(day!) : day!.times.indexOf(time!);
    const index = await this.modals.ask<number>(wheel, {
      label: `Select a ${part}`,
      props: { options, selected: Math.max(chosen, 0) },
      cssClass: 'sheet',
    });
    if (index !== undefined) await this.handlePickerSelection(index, part);
  }

  protected async handlePickerSelection(index: number, part: Part): Promise<void> {
    const { day, time } = this.dateForm.controls;
    if (part === 'day') day.setValue(this.dropdownDates[index] ?? null);
    else time.setValue(day.value?.times[index] ?? null);
    await this.updateDeliveryTimeInBasket()?.catch(() => undefined);
  }

  /** Hours and times for the way in which the basket is handed over. */
  protected refreshDates(): void {
    this.businessHours = this.rangesOf(this.basket?.getCalendarKey());
    this.deliveryHours = this.location?.canDeliver() ? this.rangesOf(this.location.getDeliveryMode()) : null;
    this.dropdownDates = this.getAcceptableOrderDates();
  }

  protected getAcceptableOrderDates(): OrderDay[] {
    const { basket, location } = this;
    if (!basket || !location) return [];
    return buildOrderDays({
      ranges: basket.isPickup() ? this.businessHours : this.deliveryHours,
      restaurant: location,
      earliest: basket.getEarliestReadyTime(),
      now: dayjs(),
      notToday: CoreEnvironment.deliveryMustBeAdvance && basket.isInHouseDelivery(),
    });
  }

  /** Shows the time that stands in the basket. */
  protected preselectExistingDateTime(): void {
    const wanted = this.basket?.timewanted;
    const day = wanted && this.dropdownDates.find((offered) => offered.day.isSame(wanted, 'day'));
    if (!day) return this.resetTimeSelection();
    const time = day.times.find((offered) => offered.isSame(wanted, 'minute'));
    this.select(day, time);
  }

  protected resetTimeSelection(): void {
    const [day] = this.dropdownDates;
    this.select(day, day?.times[0]);
  }

  protected select(day?: OrderDay | null, time?: Dayjs | null): void {
    this.dateForm.setValue({ day: day ?? null, time: null }, { emitEvent: false });
    this.dateForm.controls.time.setValue(time ?? null);
  }

  protected determineIfASAPAvailable(): void {
    const mustWait = CoreEnvironment.deliveryMustBeAdvance && this.basket?.isInHouseDelivery();
    this.asapIsAvailable = !mustWait && this.asapIsPossible();
    if (!this.asapIsAvailable) this.transitionToUnselectedTime();
  }

  /** Open, and the kitchen has caught up since it refused an order for its volume. */
  protected asapIsPossible(): boolean {
    const busyUntil = this.state().orderVolumeErrorMoment;
    return this.availability.checkStoreIsOpen(this.location) && (!busyUntil || dayjs(busyUntil).isBefore(dayjs()));
  }

  protected changeBasketToASAP(): void {
    this.choose('asap');
    this.asapIsTaken = this.actions.setAsap().then(
      () => {
        this.validationStatusCallback(true);
        return true;
      },
      (failure) => {
        if (this.actions.isBasketUnsure()) return this.keepChoice(failure);
        this.changeBasketToASAPFail();
        return false;
      },
    );
  }

  /** The platform or the hours forbid it: the guest has to choose a time. */
  protected changeBasketToASAPFail(): void {
    this.asapIsAvailable = false;
    this.transitionToUnselectedTime();
  }

  protected transitionToUnselectedTime(): void {
    this.validationStatusCallback(false);
    this.choose('later');
  }

  protected choose(choice: TimeChoice): void {
    this.choice.set(choice);
    this.tell();
  }

  protected validationStatusCallback(valid: boolean): void {
    if (!this.destroyRef.destroyed) this.setValidationStatus()?.(valid);
  }

  /** The picker is new, or the basket is another one. */
  protected begin(basket: Basket): void {
    this.validationStatusCallback(true);
    if (basket.inASAPMode() && this.asapIsAvailable) this.changeBasketToASAP();
  }

  /** An output of a component that is gone can't be used any more. */
  protected tell(): void {
    if (!this.destroyRef.destroyed) this.valueChanged.emit(true);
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

  private async removeLines(lines: BasketProduct[]): Promise<void> {
    try {
      for (const line of lines) await this.actions.deleteFromBasket(line);
    } catch (failure) {
      void this.showError(orderingFailure(failure).message);
    }
  }

  /** Nobody has said no, and the basket has the time that it had. */
  private keepChoice(failure: unknown): boolean {
    const isAsap = !!this.basket?.inASAPMode();
    this.choose(isAsap ? 'asap' : 'later');
    if (!isAsap) void this.showError(orderingFailure(failure).message);
    return isAsap;
  }

  private follow(basket: Basket | null | undefined, location: Restaurant | null | undefined): void {
    const before = this.basket;
    this.basket = basket;
    this.location = location;
    this.refreshDates();
    if (basket && location) {
      const isNew = basket.id !== this.begunFor;
      this.begunFor = basket.id;
      // Another page, or another picker, has changed it.
      if (basket.inASAPMode() !== before?.inASAPMode()) this.choose(basket.inASAPMode() ? 'asap' : 'later');
      this.determineIfASAPAvailable();
      if (isNew) this.begin(basket);
      if (basket.inLaterMode()) this.validationStatusCallback(true);
      this.preselectExistingDateTime();
    }
    this.tell();
  }

  private async laterIsTaken(): Promise<boolean> {
    try {
      await this.updateDeliveryTimeInBasket();
      return true;
    } catch {
      return false;
    }
  }

  private async writeTime(time: Dayjs): Promise<void> {
    const [year, month, day, hour, minute] = [time.year(), time.month() + 1, time.date(), time.hour(), time.minute()];
    try {
      await this.actions.setTimeWanted(new TimeWanted({ year, month, day, hour, minute }));
      this.validationStatusCallback(true);
    } catch (failure) {
      this.transitionToUnselectedTime();
      this.preselectExistingDateTime(); // what was refused must not look chosen
      void this.showError(orderingFailure(failure).message);
      throw failure;
    }
  }

  private rangesOf(type = 'business'): CalendarRange[] | null | undefined {
    return (this.location?.getHours(type) ?? this.location?.getBusinessHours())?.ranges;
  }

  // For other brands.

  inASAPMode(): boolean {
    return this.asapChecked;
  }

  inLaterMode(): boolean {
    return this.laterChecked;
  }
}
