import { BasketProduct } from '../models/basket-product.model';
import { RefusalNumber } from '../util/ordering-failure';

/** An order can't be repeated as it was: something of it is not to be had today. */
export class ReorderUnavailableError extends Error {
  readonly num = RefusalNumber.ReorderLacksItems;

  constructor(readonly unavailableItems: BasketProduct[]) {
    const names = unavailableItems.map(({ name }) => name).join(',');
    super(`The following item(s) are currently unavailable: ${names}. Would you like to proceed without them?`);
  }
}
