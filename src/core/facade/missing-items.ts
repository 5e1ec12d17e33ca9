import { BasketProduct } from '../models/basket-product.model';
import { orderingFailure } from '../util/ordering-failure';

const ENDING = ' is currently unavailable.';

/** Returns the names of items that `copy` lacks, or has fewer of. */
export function missingNames(lines: BasketProduct[], copy: BasketProduct[]): string[] {
  const count = (list: BasketProduct[], name: string) =>
    list.reduce((sum, line) => sum + (line.name === name ? line.quantity : 0), 0);
  return [...new Set(lines.map(({ name }) => name))].filter((name) => count(copy, name) < count(lines, name));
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
