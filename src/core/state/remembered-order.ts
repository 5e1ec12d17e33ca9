import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { HOUR } from '../util/within';
import type { AppState } from './app-state';

/** Returns the data of a placed order that this device stores for the confirmation page. */
export function rememberedOrder(
  basket: Basket,
  restaurant: Restaurant | null | undefined,
  payment: Partial<SubmitPayment>,
  answer: Order,
): LastSessionOrder {
  // A basket from storage has no lines.
  const lines = basket.products.length ? basket.products : (answer.products ?? []);
  const products = lines.map((line) => ({ ...line, categoryProduct: undefined }));
  return new LastSessionOrder({
    basket: { ...basket, gorvel: undefined, products, restaurant },
    paymentData: withoutCard(payment),
    orderResponse: { ...answer },
    placedAt: Date.now(),
  });
}

/**
 * Whether the app opens with the confirmation: the guest hasn't seen it yet, and the order is less than an hour old or
 * couldn't be started (`isGivenUp`).
 */
export function isConfirmationDue(
  { lastSessionOrder, confirmationPageViewed }: Partial<AppState>,
  isGivenUp: (id?: string) => boolean,
): boolean {
  const isOfThisHour = Date.now() - (lastSessionOrder?.placedAt ?? 0) < HOUR;
  return !confirmationPageViewed && (isOfThisHour || isGivenUp(lastSessionOrder?.orderResponse?.id));
}

/** Returns how a payment was split, without card data. */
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
