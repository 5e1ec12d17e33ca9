/*
 * Converts favourites, products and placed orders to the records that the customer-data service
 * receives. The functions only read their arguments, so the caller decides which basket and
 * restaurant are reported. The texts for favourites also serve as their identity, because
 * `MParticleService` compares whole entries to avoid duplicates. In the purchase attributes,
 * missing addresses, rewards, coupons and times become empty strings, so their keys are present in
 * every report.
 */
import { itemsOf } from '../../core/analytics/ga4-blocks';
import { BasketProduct } from '../../core/models/basket-product.model';
import { Basket } from '../../core/models/basket.model';
import { DeliveryAddress } from '../../core/models/delivery.model';
import { LastSessionOrder } from '../../core/models/last-session-order.model';
import { Order } from '../../core/models/order.model';
import { Product } from '../../core/models/product.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { MParticleProductData, MParticlePurchase } from '../../core/native/mparticle';
import { Dayjs } from '../../core/util/date';

/** A favourite order as text: its name and its products. */
export function orderEntry(name: string, products?: Pick<BasketProduct, 'name'>[] | null): string {
  // Gives `Party|Fries,Salad` for two products and `Party|` for none. The same products in another
  // order make a different entry.
  return `${name}|${(products ?? []).map((product) => product.name).join(',')}`;
}

/** A restaurant as text: its number, its address and its market. */
export function restaurantEntry({ extref, streetaddress, city, state, zip, gorvel }: Restaurant): string {
  // Both bars are written even without a market, as in `7|1 Elm St Dayton,OH 45402|`.
  return `${extref}|${streetaddress} ${city},${state} ${zip}|${gorvel?.dma_code ?? ''}`;
}

/** A product and its quantity. The attributes come from the `metadata` of the menu's product. */
export function productData(
  { name, cost, quantity }: Pick<MParticleProductData, 'name' | 'cost' | 'quantity'>,
  menuProduct?: Pick<Product, 'metadata'>,
): MParticleProductData {
  const notes = menuProduct?.metadata ?? [];
  // `Object.fromEntries` keeps the last value of a repeated key. Without notes, the result is an
  // empty string, not an empty object.
  const attributes = notes.length ? Object.fromEntries(notes.map(({ key, value }) => [key, value])) : '';
  return { name, sku: name, cost, quantity, attributes };
}

/** The data of a placed order. Reads the basket that was ordered, because a new one may have replaced it. */
export function purchaseRecord(
  { basket, orderResponse: order }: Required<Pick<LastSessionOrder, 'basket' | 'orderResponse'>>,
  restaurant: Restaurant,
  isReorder: boolean,
): { products: MParticleProductData[]; attributes: object; purchase: MParticlePurchase } {
  const products = itemsOf(basket).map(({ basketProduct, categoryProduct }) => {
    // `cost` is the price of one piece: two portions at 2.5 are reported as cost 2.5 and quantity
    // 2, not as 5.
    const { name, costperproduct: cost, quantity } = basketProduct!;
    return productData({ name, cost, quantity }, categoryProduct ?? undefined);
  });
  const attributes = {
    af_currency: 'USD',
    delivery_method: order.deliverymode,
    ...addressOf(order),
    time_placed: timeText(order.timeplaced),
    time_closed: '',
    time_wanted: timeText(basket.timewanted),
    time_estimate: timeText(order.readytime),
    payment_type: '',
    coupon_description: basket.coupon?.description ?? '',
    location: restaurantEntry(restaurant),
    is_reorder: isReorder ? 'YES' : 'NO',
    basket_id: basket.id,
    ...rewardOf(basket),
  };
  return { products, attributes, purchase: { Id: order.orderref, Revenue: order.total, Tax: order.salestax } };
}

function addressOf(order: Order) {
  // For an order that isn't a delivery, the empty object makes all four fields empty, even if the
  // order still holds an address.
  const { streetaddress, city, state, zipcode } =
    (order.isDelivery() && order.deliveryaddress) || ({} as DeliveryAddress);
  return {
    delivery_street_address: streetaddress ?? '',
    delivery_city: city ?? '',
    delivery_state: state ?? '',
    delivery_zipcode: zipcode ?? '',
  };
}

/**
 * Reports only the first applied reward. The default covers a basket whose list is `undefined`,
 * and an empty list also gives empty fields.
 */
function rewardOf({ appliedrewards: [reward] = [] }: Basket) {
  return {
    redeemable_id: reward?.getId() ?? '',
    redeemable_name: reward?.getName() ?? '',
    redeemable_value: reward?.getRedeemedValue() ?? '',
  };
}

function timeText(time?: Dayjs | string | null): string {
  // `typeof null` is `'object'`, so `null` takes the first branch and needs the `?.` there.
  // Strings are passed on unchanged, and `undefined` becomes an empty string.
  return typeof time === 'object' ? (time?.toISOString() ?? '') : (time ?? '');
}
