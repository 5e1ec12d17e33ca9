import { Basket } from '../models/basket.model';
import { Product } from '../models/product.model';

/** Why a product isn't available: sold out, not for this hand-off mode, or not at the order's time or place. */
export type Obstacle = 'sold-out' | 'hand-off' | 'time';

/** Returns why the product isn't available for the basket, or now without one; `null` if it is available. */
export function obstacleTo(
  product: Product,
  basket: Basket | null | undefined,
  isServed = product.isAvailable(basket),
): Obstacle | null {
  if (product.availability?.isdisabled) return 'sold-out';
  if (basket && product.unavailablehandoffmodes?.includes(basket.deliverymode)) return 'hand-off';
  return isServed ? null : 'time';
}
