import { BasketProduct } from '../models/basket-product.model';
import { orderingFailure } from '../util/ordering-failure';

const ENDING = ' is currently unavailable.';

/** The names of what a copy has less of than was ordered: the platform leaves out what it can't sell today. */
export function missingNames(lines: BasketProduct[], copy: BasketProduct[]): string[] {
  const count = (list: BasketProduct[], name: string) =>
    list.reduce((sum, line) => sum + (line.name === name ? line.quantity : 0), 0);
  return [...new Set(lines.map(({ name }) => name))].filter((name) => count(copy, name) < count(lines, name));
}

/** A failure that reads like the platform's own. */
export function unavailable(names: string[]): Error {
  return new Error(names.join(', ') + ENDING);
}

/** The items that such a failure names; nothing for any other. */
export function unavailableNames(failure: unknown): string | null {
  const [names, rest] = orderingFailure(failure).message.split(ENDING);
  return rest === undefined ? null : names;
}
