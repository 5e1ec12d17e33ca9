import { Product } from '../models/product.model';

/**
 * What the bag suggests, given what the basket brings along and what is shown already. The cards stay as they are until there
 * is a product that they lack, or they would move about at each change of the bag.
 */
export function suggestedProducts(offered: Product[], shown: Product[], last = Infinity): Product[] {
  const sold = offered.filter(({ availability }) => availability?.always || availability?.now);
  if (sold.every(({ name }) => shown.some((product) => product.name === name))) return shown;
  return sold.filter(
    ({ slug }, position) => position <= last && sold.findIndex((product) => product.slug === slug) === position,
  );
}
