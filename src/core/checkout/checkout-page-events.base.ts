/*
 * Reports a placed order to the analytics and prints its receipt at a kiosk. `registerEvents`
 * sends the purchase first, then the events that apply only to some orders: campaign, new card and
 * saved payment. They all read the current tiles and store, so these must still describe the
 * placed order.
 */
import { Directive, Injector, inject } from '@angular/core';
import { Basket } from '../models/basket.model';
import { PaymentBillingAccount } from '../models/submit-payment.model';
import { EventStateActions } from '../state/event-state-actions.service';
import { CheckoutConversionEvent, GenericTrackingEvent } from '../state/event.models';
import { CheckoutPageControlsBase } from './checkout-page-controls.base';
import { kioskReceipt } from './kiosk-receipt';

/** Third layer: what a placed order leaves behind, in the analytics and on a kiosk's paper. */
@Directive()
export abstract class CheckoutPageEventsBase extends CheckoutPageControlsBase {
  protected readonly events = inject(EventStateActions);
  protected readonly injector = inject(Injector);

  /** Names of the chosen payments. */
  getPaymentType(): string {
    // A selected tile without a form is left out.
    const chosen = this.tiles().filter(({ isSelected, paymentForm }) => isSelected && paymentForm);
    const names = chosen.map((tile) =>
      tile.isPrepaid() ? (tile.paymentForm?.value.prepaiddescription ?? '') : tile.billingScheme.name,
    );
    // Sorting makes the text independent of the order of the tiles.
    return names.sort().join(', ');
  }

  /** Reads the store at once, before the next basket takes the place of the sent one. */
  registerEvents(): void {
    this.events.checkout(this.conversion());
    const campaign = sessionStorage.getItem('campaignAnalyticsData');
    if (campaign) this.track({ event_name: 'deeplink_purchase', params: JSON.parse(campaign) });
    const card = this.tiles().find((tile) => tile.creditCardForm && tile.isSelected);
    // The selected tile alone isn't enough: the order's accounts must also show a new card.
    if (card && this.isPaidByNewCard()) {
      // "OLO_CHECKOUT_JS" contains "OLO". The proxy, or no provider, gives "Payment-PCI", and
      // `oloPay` overrides both.
      const provider = card.currentPCI?.includes('OLO') ? 'Payment-OLO' : 'Payment-PCI';
      const label = card.oloPay ? 'OloPay' : provider;
      this.track({ event: 'event', category: 'Checkout', action: 'Success', label });
    }
    this.trackSavedPayment();
  }

  async constructAndPrintReceipt(basket: Basket): Promise<void> {
    const receipt = kioskReceipt(basket);
    if (!receipt) return;
    // Loaded only when there is a receipt to print. The injector is used because `inject` doesn't
    // work after an `await`.
    const { HimService } = await import('../shell/him.service');
    await this.injector.get(HimService).executePrint(receipt);
  }

  protected conversion(): CheckoutConversionEvent {
    const { lastSessionOrder, basket } = this.state();
    // Without a basket, the purchase is reported with an empty list.
    const products = (basket?.products ?? []).map((line) => ({
      categoryProduct: this.getMenuProduct(line),
      basketProduct: line,
    }));
    const location = this.selectedLocation();
    return new CheckoutConversionEvent({ location, lastSessionOrder, products, paymentType: this.getPaymentType() });
  }

  protected trackSavedPayment(): void {
    // A missing `saveonfile` counts as not saved.
    if (!this.isPaidByNewCard() || !this.paidAccounts().some(({ saveonfile }) => saveonfile === true)) return;
    this.track({ event_name: 'save_payment_info', params: { payment_type: this.getPaymentType() } });
  }

  protected track(event: Partial<GenericTrackingEvent>): void {
    this.events.genericEvent(new GenericTrackingEvent(event));
  }

  private isPaidByNewCard(): boolean {
    return this.paidAccounts().some(({ billingmethod }) => billingmethod === 'creditcard');
  }

  /**
   * Without payment data the list is empty, so the events for new cards and saved payments are
   * skipped.
   */
  private paidAccounts(): PaymentBillingAccount[] {
    return this.state().lastSessionOrder?.paymentData?.billingaccounts ?? [];
  }
}
