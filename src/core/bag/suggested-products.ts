import { Product } from '../models/product.model';

/**
 * What goes with an order, given what the platform offers and what is shown already. The cards stay as they are until there is
 * a product that they lack, or they would move about at each change of the bag. `last` is the last place that counts, beginning
 * with 0; without one, or with 0, all do.
 */
export function suggestedProducts(offered: Product[], shown: Product[], last?: number): Product[] {
  const sold = offered.filter(({ availability }) => availability?.always || availability?.now);
  if (sold.every(({ name }) => shown.some((product) => product.name === name))) return shown;
  return sold.filter(
    ({ slug }, position) =>
      position <= (last || Infinity) && sold.findIndex((product) => product.slug === slug) === position,
  );
}
