import { HandoffMode } from '../models/basket-mode';
import { BasketChoice, BasketProduct, guestFieldsOf } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { menuProductOf } from '../models/menu-lookups';
import { Restaurant } from '../models/restaurant.model';

/** Returns the request to change an existing line, which is identified by its own id. */
export function changedLine(line: BasketProduct): BasketProduct {
  return orderedLine(line, line.id, line.productId ?? line.productid);
}

/** Returns the request to add an equal line. */
export function copiedLine(line: BasketProduct): BasketProduct {
  return orderedLine(line, line.productId ?? line.productid);
}

/** Returns the lines whose products the restaurant's menu hides. */
export function hiddenLines({ products }: Basket, restaurant?: Restaurant): BasketProduct[] {
  return products.filter((line) => menuProductOf(line, restaurant?.menu)?.category?.hiddenCategory());
}

function orderedLine(line: BasketProduct, productid: number, productId?: number): BasketProduct {
  const choices = line.choices.map(({ choiceid, quantity }) => new BasketChoice({ choiceid, quantity }));
  const ids = productId === undefined ? { productid } : { productid, productId };
  return new BasketProduct({ quantity: Number(line.quantity), ...ids, ...guestFieldsOf(line), choices });
}

/** Returns the hand-off for a copy of the basket: the same one, or what the restaurant offers instead. */
export function modeOfCopy(
  basket: Basket,
  restaurant: Restaurant | null | undefined,
  brandModes: HandoffMode[],
): HandoffMode {
  if (basket.deliveryaddress && restaurant) return restaurant.getDeliveryMode();
  return brandModes.includes(basket.deliverymode) ? basket.deliverymode : pickupModeAt(restaurant, basket);
}

/** Returns the basket's pickup mode if the restaurant supports it, or else the restaurant's first mode. */
export function pickupModeAt(restaurant: Restaurant | null | undefined, basket: Basket): HandoffMode {
  const offered = restaurant?.getSupportedHandoffModes() ?? [];
  const { deliverymode } = basket;
  if (basket.isPickup() && offered.includes(deliverymode)) return deliverymode;
  return offered[0] ?? restaurant?.getDeliveryMode() ?? 'pickup';
}
