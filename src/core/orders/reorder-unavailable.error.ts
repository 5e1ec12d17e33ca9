import { BasketProduct } from '../models/basket-product.model';

/** An order can't be repeated as it was: something of it is not to be had today. */
export class ReorderUnavailableError extends Error {
  /** Our own, beside the numbers of the ordering platform. */
  readonly num = 250;

  constructor(readonly unavailableItems: BasketProduct[]) {
    const names = unavailableItems.map(({ name }) => name).join(',');
    super(`The following item(s) are currently unavailable: ${names}. Would you like to proceed without them?`);
  }
}
