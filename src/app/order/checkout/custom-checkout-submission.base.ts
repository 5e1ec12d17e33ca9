import { Directive, inject } from '@angular/core';
import { WalletContact } from '../../../core/checkout/apple-pay';
import { Unplaced } from '../../../core/checkout/checkout-page.base';
import type { PaymentMethodBase } from '../../../core/checkout/payment-method.base';
import { tellGuest } from '../../../core/facade/alerts';
import { PerformanceTraces } from '../../../core/native/performance-traces.adapter';
import { keepText } from '../../../core/util/browser-storage';
import { orderingFailure } from '../../../core/util/ordering-failure';
import { AddPaymentInfoEvent } from '../../analytics/add-payment-info-event.model';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { purchaseRecord } from '../../analytics/mparticle-records';
import { MParticleService } from '../../analytics/mparticle.service';
import { Environment } from '../../settings/environment';
import { PageChores } from '../../shell/page-chores.service';
import { CustomCheckoutFrameBase } from './custom-checkout-frame.base';

const TRACE = 'user_initiated: Place order button on checkout page';
const NO_SPLIT =
  'Split payments are currently unavailable. To proceed, please use a Gift Card that covers the full amount of your order, ' +
  'or switch to a Credit/Debit Card.';

/** Second layer: what the brand does around an order, before it is sent, after it was placed and when it was refused. */
@Directive()
export abstract class CustomCheckoutSubmissionBase extends CustomCheckoutFrameBase {
  private readonly traces = inject(PerformanceTraces);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly customerData = inject(MParticleService);
  private readonly lastPages = inject(PageChores).lastPages;

  override registerEvents(): void {
    const { appliedrewards, discount } = this.state().basket ?? {};
    const reward = appliedrewards?.[0];
    if (reward) {
      const params = { reward_name: reward.getName(), reward_discount: discount };
      const event = { event: 'reward_redeem_purchase', category: 'reward_redeem', action: 'purchase' };
      this.track({ ...event, label: String(discount), params });
    }
    const conversion = this.conversion();
    this.analytics.addPaymentInfo(new AddPaymentInfoEvent(conversion));
    this.events.checkout(conversion);
    this.trackSavedPayment();
    this.tellPurchase();
  }

  protected override submit(payment: unknown, contact?: WalletContact | null, tile?: PaymentMethodBase) {
    if (Environment.isMobileApp) this.prepareArrival();
    return this.traces.time(TRACE, this.submitWithRewards(payment, contact, tile));
  }

  private async submitWithRewards(...submission: Parameters<CustomCheckoutFrameBase['submit']>): Promise<void> {
    try {
      if (this.state().authentication) await this.settleRewards();
      await super.submit(...submission);
    } catch (failure) {
      const isSent = failure instanceof Unplaced && ['sent', 'unclear'].includes(failure.reason);
      if (this.state().authentication && !isSent) void this.orderFlow.checkRewardValidity();
      throw failure;
    }
  }

  protected override showRefusal(failure: unknown): void {
    const { message } = orderingFailure(failure);
    const isAboutPhone = message.startsWith('A valid phone number is required');
    const isAboutSplit = message === 'Unable to create order' && this.sentAccounts > 1;
    const place = isAboutPhone ? 'phone' : 'colTop';
    super.showRefusal(failure, place);
    if (!isAboutPhone && !isAboutSplit) return;
    const text = isAboutSplit ? NO_SPLIT : message;
    // An alert that closes gives the focus back to the button, and the page moves there with it.
    const alert = tellGuest(this.actions, { title: "Uh Oh, Something's Wrong", text, button: 'Okay' });
    void alert.then(() => this.bringElementIntoView(place));
  }

  private tellPurchase(): void {
    const { basket, orderResponse } = this.state().lastSessionOrder ?? {};
    const restaurant = this.selectedLocation();
    if (!basket || !orderResponse || !restaurant) return;
    const isReorder = this.lastPages.some((page) => page.startsWith('/order/recent'));
    const { products, attributes, purchase } = purchaseRecord({ basket, orderResponse }, restaurant, isReorder);
    const source = { purchase_source: this.customerData.source };
    void this.customerData.submitPurchaseEvent(products, { ...attributes, ...source }, purchase);
  }

  /** Takes off what the member no longer has, and then leaves the basket alone until the order has an outcome. */
  private async settleRewards(): Promise<void> {
    const hasChanged = await this.whileHere(this.orderFlow.checkRewardValidity());
    this.orderFlow.stopRewardChecks();
    if (hasChanged) throw new Unplaced('total');
  }

  /** The restaurant is told when the guest comes near: for that the phone has to know where both are. Nobody waits for it. */
  private prepareArrival(): void {
    this.nativeShell.requestLocationPermission().catch(() => undefined);
    keepText(localStorage, 'extref', String(this.selectedLocation()?.extref));
  }
}
