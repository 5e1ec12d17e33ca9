import type { ProductForm } from './product-form';

type AddToBag = ProductForm['addToBag'];

/**
 * Returns a function that adds the same product several times, one line each. A retry after a failure adds only the
 * missing lines.
 */
export function repeatedAdd() {
  let added = 0;
  return async (form: { addToBag: AddToBag }, amount: number, ...options: Parameters<AddToBag>): Promise<void> => {
    for (; added < amount; added++) await form.addToBag(...options);
    added = 0;
  };
}
