import { BasketProduct } from '../models/basket-product.model';
import { RefusalNumber } from '../util/ordering-failure';

/** Thrown if an order can't be repeated because items are unavailable. */
export class ReorderUnavailableError extends Error {
  readonly num = RefusalNumber.ReorderLacksItems;

  constructor(readonly unavailableItems: BasketProduct[]) {
    const names = unavailableItems.map(({ name }) => name).join(',');
    super(`The following item(s) are currently unavailable: ${names}. Would you like to proceed without them?`);
  }
}
