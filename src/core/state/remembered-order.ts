import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { HOUR } from '../util/within';
import type { AppState } from './app-state';

/** What the confirmation page needs of an order just placed. It stays on the device. */
export function rememberedOrder(
  basket: Basket,
  restaurant: Restaurant | null | undefined,
  payment: Partial<SubmitPayment>,
  answer: Order,
): LastSessionOrder {
  const products = (basket.products ?? []).map((line) => ({ ...line, categoryProduct: undefined }));
  return new LastSessionOrder({
    basket: { ...basket, gorvel: undefined, products, restaurant },
    paymentData: withoutCard(payment),
    orderResponse: { ...answer },
    placedAt: Date.now(),
  });
}

/**
 * Whether the guest has to see the confirmation first: they have not seen it yet, and either wait for the food, or don't know that
 * there will be none (`isGivenUp`).
 */
export function isConfirmationDue(
  { lastSessionOrder, confirmationPageViewed }: Partial<AppState>,
  isGivenUp: (id?: string) => boolean,
): boolean {
  const isOfThisHour = Date.now() - (lastSessionOrder?.placedAt ?? 0) < HOUR;
  return !confirmationPageViewed && (isOfThisHour || isGivenUp(lastSessionOrder?.orderResponse?.id));
}

/** How a payment was split. All else in it is card data. */
export function withoutCard({ billingaccounts = [] }: Partial<SubmitPayment>) {
  return {
    billingaccounts: billingaccounts.map(({ billingmethod, amount, tipportion, saveonfile }) => ({
      billingmethod,
      amount,
      tipportion,
      saveonfile,
    })),
  };
}
