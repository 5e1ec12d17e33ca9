import type { ProductForm } from './product-form';

type AddToBag = ProductForm['addToBag'];

/** For offers that take several of the same, one line each. A try after a failure adds only the lines still missing. */
export function repeatedAdd() {
  let added = 0;
  return async (form: { addToBag: AddToBag }, amount: number, ...options: Parameters<AddToBag>): Promise<void> => {
    for (; added < amount; added++) await form.addToBag(...options);
    added = 0;
  };
}
