import type { ProductForm } from '../../core/product/product-form';

/** For offers that take several of the same, one line each. A try after a failure adds only the lines still missing. */
export function repeatedAdd(): (form: Pick<ProductForm, 'addToBag'>, amount: number) => Promise<void> {
  let added = 0;
  return async (form, amount) => {
    for (; added < amount; added++) await form.addToBag();
    added = 0;
  };
}
