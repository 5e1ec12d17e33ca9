import { Directive, inject, signal } from '@angular/core';
import { tellGuest } from '../../../core/facade/alerts';
import { openHandoffs } from '../../../core/handoff/open-handoffs';
import { SharedComponentService } from '../../../core/handoff/shared-component.service';
import { MParticleEventType } from '../../../core/native/mparticle';
import { Busy } from '../../../core/shell/busy.directive';
import { CheckoutClickedEvent } from '../../../core/state/event.models';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { MParticleService } from '../../analytics/mparticle.service';
import { Environment } from '../../settings/environment';
import { CustomBagFrameBase, PICKUP_MODES } from './custom-bag-frame.base';

const CHECKOUT = 'user_initiated: Checkout button on bag page';
const CHECKOUT_PAGE = '/order/checkout';
/** The number of an order for a time at which the restaurant is closed. */
const CLOSED = 218;

/** Second layer of the bag page: the road to the checkout, which only an order that can be placed may take. */
@Directive()
export abstract class CustomBagCheckoutBase extends CustomBagFrameBase {
  private readonly sharedComponents = inject(SharedComponentService);
  private readonly customerData = inject(MParticleService);
  protected readonly checkingOut = signal<Busy>(null);

  /** Meanwhile the page shows the bag as it was; a second press has nothing to add. */
  async checkoutClick(): Promise<void> {
    if (this.paused.value) return;
    this.paused.next(true);
    const road = this.traces.time(CHECKOUT, this.takeRoad());
    this.checkingOut.set(road);
    this.initBusyLoader(road);
    try {
      await road;
    } finally {
      this.paused.next(false);
    }
  }

  /** Has the platform check the order, and goes on to what is still needed of it. */
  async validateBasket(): Promise<void> {
    this.actions.setBasketWasValidated(false);
    const { valid, error } = this.totalMeetsRequirements();
    if (!valid) throw new Error(error);
    if (!this.hasTime()) {
      // Closing the question is an answer, too: the guest stays with the bag.
      return (await this.showTimeModeSelection()) ? this.validateBasket() : undefined;
    }
    await this.actions.validateBasket();
    // The hand-off and the time may have changed on the way here.
    const basket = this.state().basket!;
    this.events.checkoutClicked(new CheckoutClickedEvent({ products: this.trackedLines(basket) }));
    if (basket.isCurbside() && !this.customFieldsComplete()) return this.describeCar();
    if (basket.inASAPMode()) await this.actions.setAsap();
    await this.router.navigateByUrl(CHECKOUT_PAGE);
  }

  /** Tells the guest why the order can't go on, and puts right what can be. */
  async notifyBasketInvalid(failure: unknown): Promise<void> {
    this.customerData.logMParticleEvent('Basket Error', MParticleEventType.Other);
    const { num, message } = orderingFailure(failure);
    const notice = { title: this.text('Error.something_wrong'), button: this.text('Common.Labels.Okay') };
    const [reward] = this.state().basket?.appliedrewards ?? [];
    if (reward && message.includes('reward is not valid')) {
      await this.actions.removeReward(reward);
      const text = 'The offer in bag was removed as it was no longer valid.';
      return void tellGuest(this.actions, { ...notice, text });
    }
    const isForNow = !!this.state().basket?.inASAPMode();
    if (num === CLOSED && (isForNow || this.lacksChosenTime())) {
      // She may stay, and choose another time.
      this.handoffIsSettled = true;
      const text = isForNow ? this.closedText() : 'Please select a valid time for your order.';
      return void tellGuest(this.actions, { ...notice, text }).then(() => this.scrollToTime());
    }
    this.checkErrorNumber(num);
    void tellGuest(this.actions, { ...notice, text: this.wording.getErrorMessage(num, message), ionAlert: true });
  }

  /** Whether the guest has chosen a time. */
  async showTimeModeSelection(): Promise<boolean> {
    try {
      return await this.sharedComponents.showTimeModeSelection('time');
    } catch (failure) {
      if (failure) throw failure;
      return false;
    }
  }

  private async describeCar(): Promise<void> {
    if (await this.bagService.askForCar()) await this.router.navigateByUrl(CHECKOUT_PAGE);
  }

  private async takeRoad(): Promise<void> {
    try {
      // The alert that tells of a removed reward would lie over the checkout, and its total is news.
      if (await this.orderFlow.checkRewardValidity()) return;
      this.checkOrderWindow();
      await this.validateBasket();
    } catch (failure) {
      await this.notifyBasketInvalid(failure).catch((other) => this.explain(other));
    }
  }

  private checkOrderWindow(): void {
    const { basket } = this.state();
    const location = basket?.restaurant ?? this.selectedLocation();
    if (!basket?.inASAPMode() || !location || this.timing.isWithinOrderWindow(location, basket.deliverymode)) return;
    const open = openHandoffs(location, this.timing, basket);
    if (![basket.deliverymode, ...PICKUP_MODES].some((mode) => open[mode])) throw { num: CLOSED };
    const minutes = Environment.dosNotSupportOrders2CloseOffset;
    throw new Error(
      `Orders via this pickup method are not available ${minutes} minutes before closing. Please choose a different method of pickup.`,
    );
  }

  private closedText(): string {
    const takesLater = this.selectedLocation()?.supportedtimemodes?.includes('advance');
    return `This restaurant has closed. Please choose ${takesLater ? 'a later time, or ' : ''}another restaurant.`;
  }

  private hasTime(): boolean {
    const { basket } = this.state();
    return !(basket?.inLaterMode() && !basket.timewanted) && this.checkDeliveryTimeValidity();
  }

  private lacksChosenTime(): boolean {
    const { day, time } = this.timePicker()?.dateForm.value ?? {};
    return !day || !time;
  }

  private scrollToTime(): void {
    const index = this.timePickers().findIndex((picker) => picker.inView());
    this.timePickerElements()[index]?.nativeElement.scrollIntoView();
  }

  // A door: the name that other brands know.

  openCurbsideModal(show: boolean, goToCheckout: boolean): Promise<void> {
    return this.bagService.openCurbsideModal(show, goToCheckout);
  }
}
