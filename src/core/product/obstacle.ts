import { Basket } from '../models/basket.model';
import { Product } from '../models/product.model';

/** Why a product can't be had: not at all, not handed over this way, or not at the time of the order. */
export type Obstacle = 'sold-out' | 'hand-off' | 'time';

/** Null when the product can be had as the basket stands. */
export function obstacleTo(
  product: Product,
  basket: Basket | null | undefined,
  isServed = !basket || product.isAvailable(basket),
): Obstacle | null {
  if (product.availability?.isdisabled) return 'sold-out';
  if (basket && product.unavailablehandoffmodes?.includes(basket.deliverymode)) return 'hand-off';
  return isServed ? null : 'time';
}
