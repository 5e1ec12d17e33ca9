import { Directive, Injector, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Question, tellGuest } from '../facade/alerts';
import { SharedComponentService } from '../handoff/shared-component.service';
import { TimeWantedService } from '../handoff/time-wanted.service';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Category } from '../models/category.model';
import { Fee } from '../models/charge.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { menuProductOf } from '../models/menu-lookups';
import { hasMetadata } from '../models/menu-metadata';
import { Product } from '../models/product.model';
import { PaymentBillingAccount } from '../models/submit-payment.model';
import { CoreEnvironment } from '../settings/core-environment';
import { EventStateActions } from '../state/event-state-actions.service';
import { CheckoutConversionEvent, GenericTrackingEvent } from '../state/event.models';
import { orderingFailure } from '../util/ordering-failure';
import { UtilService } from '../util/util.service';
import { CheckoutPageFrameBase, DispatchForm } from './checkout-page-frame.base';
import { kioskReceipt } from './kiosk-receipt';
import { PaymentContainer, PaymentType } from './payment-container.model';

/** What the guest sees after a refused order. */
export interface RefusalNotice {
  text: string;
  /** Id of the element to scroll to, if it isn't the text. */
  elementId?: string;
  /** An alert in addition to the text. */
  alert?: Question;
  /** The platform's message about the time. The guest can first choose another time, and sees the text if they don't. */
  timeRefusal?: string;
}

/**
 * Second layer of the checkout: explains refused orders, reports placed ones, prints receipts at a kiosk, and has small
 * controls.
 */
@Directive()
export abstract class CheckoutPageControlsBase extends CheckoutPageFrameBase {
  protected readonly sharedComponents = inject(SharedComponentService);
  protected readonly events = inject(EventStateActions);
  protected readonly injector = inject(Injector);
  protected readonly util = inject(UtilService);
  protected readonly content = viewChild(IonContent);
  private readonly timeWanted = inject(TimeWantedService);

  readonly contactlessDelivery = signal(false);
  readonly showFeesDropdown = signal(false);
  readonly loading = signal(false);

  getMenuProduct(line: BasketProduct): Product | undefined {
    return menuProductOf(line, this.selectedMenu());
  }

  getCategoryByMeta(key: string, value: string): Category | undefined {
    return this.selectedMenu()?.categories.find((category) => hasMetadata(category, key, value));
  }

  async showTimeModeSelection(): Promise<void> {
    // If the guest closes the dialog, nothing changes.
    await this.sharedComponents.showTimeModeSelection().catch(() => undefined);
  }

  bringElementIntoView(elementId: string): void {
    const content = this.content();
    if (content) this.util.scrollElementIntoView(content, elementId, 'checkoutPage');
  }

  setLoading(isLoading: boolean): void {
    this.loading.set(isLoading);
  }

  /** Names of the chosen payments. */
  getPaymentType(): string {
    const chosen = this.tiles().filter(({ isSelected, paymentForm }) => isSelected && paymentForm);
    const names = chosen.map((tile) =>
      tile.isPrepaid() ? (tile.paymentForm?.value.prepaiddescription ?? '') : tile.billingScheme.name,
    );
    return names.sort().join(', ');
  }

  /** Reports a placed order. `purchase` says how it was paid, because the next guest may already use the tiles. */
  registerEvents(purchase: CheckoutConversionEvent): void {
    this.events.checkout(purchase);
    const campaign = sessionStorage.getItem('campaignAnalyticsData');
    if (campaign) this.track({ event_name: 'deeplink_purchase', params: JSON.parse(campaign) });
    const card = this.tiles().find((tile) => tile.creditCardForm && tile.isSelected);
    if (card && isPaidByNewCard(purchase)) {
      const provider = card.currentPCI?.includes('OLO') ? 'Payment-OLO' : 'Payment-PCI';
      const label = card.oloPay ? 'OloPay' : provider;
      this.track({ event: 'event', category: 'Checkout', action: 'Success', label });
    }
    this.trackSavedPayment(purchase);
  }

  async constructAndPrintReceipt(basket: Basket): Promise<void> {
    const receipt = kioskReceipt(basket);
    if (!receipt) return;
    const { HimService } = await import('../shell/him.service');
    await this.injector.get(HimService).executePrint(receipt);
  }

  /** Returns what the guest sees after a refusal: here the platform's text. Brands override this method. */
  protected describeRefusal(failure: unknown): RefusalNotice {
    return { text: orderingFailure(failure).message };
  }

  protected async showRefusal({ text, elementId = 'colTop', alert, timeRefusal }: RefusalNotice): Promise<void> {
    if (timeRefusal !== undefined && (await this.askForOtherTime(timeRefusal))) return;
    this.error.set(text);
    this.bringElementIntoView(elementId);
    if (!alert) return;
    await tellGuest(this.actions, alert);
    // A closed alert returns the focus to the button, and the page scrolls there. So scroll back.
    this.bringElementIntoView(elementId);
  }

  /** Lets the guest choose another time for a refused order. Returns `false` if they keep the refused time. */
  private async askForOtherTime(message: string): Promise<boolean> {
    const time = () => this.basket()?.inASAPMode() || this.basket()?.timewanted?.valueOf();
    const refusedTime = time();
    const isConfirmed = await this.sharedComponents.showTimeModeSelection('time', false, message).catch(() => false);
    // The dialog saves a choice at once. The guest may have closed it before the response, so wait for that.
    await this.timeWanted.isAccepted;
    if (this.visit.isOver()) return true;
    if (!isConfirmed && time() === refusedTime) return false;
    // The last check was before the time had passed.
    this.actions.setBasketWasValidated(false);
    await this.runBasketValidation();
    return true;
  }

  protected trackSavedPayment(purchase: CheckoutConversionEvent): void {
    if (!isPaidByNewCard(purchase) || !paidAccounts(purchase).some(({ saveonfile }) => saveonfile === true)) return;
    this.track({ event_name: 'save_payment_info', params: { payment_type: purchase.paymentType } });
  }

  protected track(event: Partial<GenericTrackingEvent>): void {
    this.events.genericEvent(new GenericTrackingEvent(event));
  }

  // For other brands.

  /** Returns the time of the order: "ASAP" instead of a range of minutes, and "---" if no time is chosen yet. */
  getTimeLabel(): string {
    const basket = this.basket();
    if (basket?.inLaterMode() && !basket.timewanted) return '---';
    if (basket?.inASAPMode() && CoreEnvironment.showTimeReadyRange) return 'ASAP';
    return this.waitTimeLabel()?.[1] ?? '';
  }

  hasSavedCC(): boolean {
    return !!this.authentication() && this.tiles().some(({ savedCreditCardForm }) => savedCreditCardForm);
  }

  /** Selects the tile for a new card. If it is already selected, marks its form as dirty. */
  toggleNewCCForm(): void {
    const tile = this.tiles().find(({ creditCardForm }) => creditCardForm);
    if (tile?.isSelected) tile.creditCardForm?.markAsDirty();
    else tile?.select();
  }

  isApplePaymentContainer({ type, billingScheme }: PaymentContainer): boolean {
    return type === PaymentType.External && billingScheme.name === 'Apple Pay';
  }

  applePayExists(): boolean {
    return this.tiles().some(({ applePayForm }) => applePayForm);
  }

  triggerApplePay(): void {
    this.tiles()
      .find(({ applePayForm }) => applePayForm)
      ?.triggerSubmitEvent();
  }

  displayServiceFeeModal(fee?: Fee | null): void {
    const title = fee?.description ?? this.text('Common.Labels.Information');
    const text = fee ? fee.note : this.text('Common.Labels.maintenance_fee_message');
    void tellGuest(this.actions, { title, text, button: 'Got It', ionAlert: true });
  }

  isMaxCharacterLimit(control: keyof DispatchForm['controls'], limit: number): boolean {
    return this.dispatchForm()?.controls[control].value.length === limit;
  }

  /** Switching on fills in the instructions if they are empty. Switching off deletes them. */
  toggleContactlessDelivery(): void {
    this.contactlessDelivery.update((isOn) => !isOn);
    const instructions = this.dispatchForm()?.controls.specialInstructions;
    if (!this.contactlessDelivery()) instructions?.setValue('');
    else if (!instructions?.value) {
      instructions?.setValue(this.text('Common.Labels.delivery_contactless_message'));
    }
  }

  toggleFeesDropdown(): void {
    this.showFeesDropdown.update((isOpen) => !isOpen);
  }

  /** Signs the member out, and opens the sign-in page. */
  async handleLogout(): Promise<void> {
    this.actions.setRedirect('/account/login');
    await this.actions.userLoggedOut();
    await this.router.navigateByUrl('/account/login');
  }
}

/** The report of a placed order. */
export function purchaseOf(lastSessionOrder: LastSessionOrder, paymentType: string): CheckoutConversionEvent {
  const { products = [], restaurant: location } = lastSessionOrder.basket!;
  const lines = products.map((line) => ({
    categoryProduct: menuProductOf(line, location?.menu),
    basketProduct: line,
  }));
  return new CheckoutConversionEvent({ location, lastSessionOrder, products: lines, paymentType });
}

function isPaidByNewCard(purchase: CheckoutConversionEvent): boolean {
  return paidAccounts(purchase).some(({ billingmethod }) => billingmethod === 'creditcard');
}

function paidAccounts({ lastSessionOrder }: CheckoutConversionEvent): PaymentBillingAccount[] {
  return lastSessionOrder.paymentData?.billingaccounts ?? [];
}
