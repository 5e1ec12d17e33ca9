import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { SubmitPayment } from '../models/submit-payment.model';

/**
 * What the confirmation page needs of an order just placed. It stays on the device, so of the payment only how it was split is
 * kept: all else is card data.
 */
export function rememberedOrder(
  basket: Basket,
  restaurant: Restaurant | null | undefined,
  payment: Partial<SubmitPayment>,
  answer: Order,
): LastSessionOrder {
  const products = (basket.products ?? []).map((line) => ({ ...line, categoryProduct: undefined }));
  const billingaccounts = (payment.billingaccounts ?? []).map(({ billingmethod, amount, tipportion, saveonfile }) => ({
    billingmethod,
    amount,
    tipportion,
    saveonfile,
  }));
  return new LastSessionOrder({
    basket: { ...basket, gorvel: undefined, products, restaurant },
    paymentData: { billingaccounts },
    orderResponse: { ...answer },
  });
}
