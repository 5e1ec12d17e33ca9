import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { orderingFailure } from '../util/ordering-failure';

const ENDING = ' is currently unavailable.';

/** Returns the names of items that `copy` lacks, or has fewer of. */
export function missingNames(lines: BasketProduct[], copy: BasketProduct[]): string[] {
  const count = (list: BasketProduct[], name: string) =>
    list.reduce((sum, line) => sum + (line.name === name ? line.quantity : 0), 0);
  return [...new Set(lines.map(({ name }) => name))].filter((name) => count(copy, name) < count(lines, name));
}

/** Returns what a restored basket lacks, as texts for the guest: items, the offer, the wanted time and the delivery. */
export function missingParts(before: Basket, now: Basket): string[] {
  const offerOf = ({ coupon, appliedrewards }: Basket) => coupon?.couponcode ?? appliedrewards?.[0]?.label;
  return [
    ...missingNames(before.products, now.products),
    !offerOf(now) && offerOf(before),
    !now.timewanted && before.timewanted?.format('h:mm A'),
    before.isDelivery() && !now.isDelivery() && 'delivery',
  ].filter((part) => !!part) as string[];
}

/** Creates a failure that names unavailable items in the platform's own wording. */
export function unavailableFailure(names: string[]): Error {
  return new Error(names.join(', ') + ENDING);
}

/** Returns the names in a failure with the wording of `unavailableFailure`; `null` for other failures. */
export function unavailableNames(failure: unknown): string | null {
  const [names, rest] = orderingFailure(failure).message.split(ENDING);
  return rest === undefined ? null : names;
}
