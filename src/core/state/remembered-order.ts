import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { SubmitPayment } from '../models/submit-payment.model';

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
  });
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
