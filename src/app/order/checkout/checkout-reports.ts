/*
 * Turns a placed order into reports for analytics and mParticle. `tellPayment` reports the
 * redeemed reward, if there is one, and then the payment. `tellPurchase` sends the purchase with
 * its products to mParticle. Both read the same conversion event.
 */
import { inject } from '@angular/core';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { CheckoutConversionEvent, GenericTrackingEvent } from '../../../core/state/event.models';
import { AddPaymentInfoEvent } from '../../analytics/add-payment-info-event.model';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { purchaseRecord } from '../../analytics/mparticle-records';
import { MParticleService } from '../../analytics/mparticle.service';
import { PageChores } from '../../shell/page-chores.service';

/** Sends the brand's additional reports about a placed order. */
export class CheckoutReports {
  private readonly events = inject(EventStateActions);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly customerData = inject(MParticleService);
  private readonly lastPages = inject(PageChores).lastPages;

  /** Call this before the order itself is reported. */
  tellPayment(purchase: CheckoutConversionEvent): void {
    // An order without a basket has no reward to report, but its payment is still reported.
    const { appliedrewards, discount } = purchase.lastSessionOrder.basket ?? {};
    // Only the first reward is named, while `discount` is that of the whole basket.
    const reward = appliedrewards?.[0];
    if (reward) {
      const params = { reward_name: reward.getName(), reward_discount: discount };
      const event = { event: 'reward_redeem_purchase', category: 'reward_redeem', action: 'purchase' };
      this.events.genericEvent(new GenericTrackingEvent({ ...event, label: String(discount), params }));
    }
    this.analytics.addPaymentInfo(new AddPaymentInfoEvent(purchase));
  }

  tellPurchase({ lastSessionOrder, location: restaurant }: CheckoutConversionEvent): void {
    const { basket, orderResponse } = lastSessionOrder;
    // The record needs all three parts. If one is missing, no purchase is sent.
    if (!basket || !orderResponse || !restaurant) return;
    // One visit to a page below `/order/recent` among the last pages is enough to count as a
    // reorder.
    const isReorder = this.lastPages.some((page) => page.startsWith('/order/recent'));
    const { products, attributes, purchase } = purchaseRecord({ basket, orderResponse }, restaurant, isReorder);
    const source = { purchase_source: this.customerData.source };
    // `source` is spread last, so its `purchase_source` replaces one in `attributes`.
    void this.customerData.submitPurchaseEvent(products, { ...attributes, ...source }, purchase);
  }
}
