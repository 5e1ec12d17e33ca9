import { HandoffMode } from '../models/basket-mode';
import { BasketChoice, BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';

/** A line as the platform takes it to change the one that is there: named by its own id. */
export function changedLine(line: BasketProduct): BasketProduct {
  return orderedLine(line, line.id, line.productId ?? line.productid);
}

/** A line to put into another basket. */
export function copiedLine(line: BasketProduct): BasketProduct {
  return orderedLine(line, line.productId ?? line.productid);
}

function orderedLine(line: BasketProduct, productid: number, productId?: number): BasketProduct {
  const { quantity, specialinstructions, recipient } = line;
  const choices = (line.choices ?? []).map((choice) => new BasketChoice(pickChoice(choice)));
  const ids = productId === undefined ? { productid } : { productid, productId };
  return new BasketProduct({ quantity: Number(quantity), ...ids, specialinstructions, recipient, choices });
}

function pickChoice({ choiceid, quantity }: BasketChoice): Partial<BasketChoice> {
  return { choiceid, quantity };
}

/** The hand-off for a copy of the basket: the same as far as the restaurant has it. */
export function modeOfCopy(
  basket: Basket,
  restaurant?: Restaurant | null,
  brandModes: HandoffMode[] = [],
): HandoffMode {
  if (basket.deliveryaddress && restaurant) return restaurant.getDeliveryMode();
  return brandModes.includes(basket.deliverymode) ? basket.deliverymode : pickupModeAt(restaurant, basket);
}

/** How the guest fetches the food at this restaurant: as before, or else in the first way that it has. */
export function pickupModeAt(restaurant: Restaurant | null | undefined, basket: Basket): HandoffMode {
  const offered = restaurant?.getSupportedHandoffModes() ?? [];
  const { deliverymode } = basket;
  return basket.isPickup() && offered.includes(deliverymode) ? deliverymode : (offered[0] ?? 'pickup');
}
