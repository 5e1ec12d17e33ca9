import { Product } from '../models/product.model';

/**
 * Returns the products to suggest, given those of the platform and those already shown. Keeps the shown ones until
 * there is a new product, so that the cards don't move after each change of the basket. `last` is the highest index to
 * include; 0 or `undefined` means no limit.
 */
export function suggestedProducts(offered: Product[], shown: Product[], last?: number): Product[] {
  const sold = offered.filter(({ availability }) => availability?.always || availability?.now);
  if (sold.every(({ name }) => shown.some((product) => product.name === name))) return shown;
  return sold.filter(
    ({ slug }, position) =>
      position <= (last || Infinity) && sold.findIndex((product) => product.slug === slug) === position,
  );
}
