/*
 * Picks menu products to suggest for a basket, and tells which products in the basket are
 * exclusive.
 */
import type { Product } from '../ground/records';
import type { OpenBasket } from '../ground/state';
import { menuOf, productById } from '../menu/menu';

/**
 * Must equal the category names of the menu exactly, or their products are not suggested.
 */
const SUGGESTED_FROM = ['Sides', 'Drinks & Shakes (16 oz.)', 'Desserts'];
const UNKNOWN_CHAIN_ID = 999_999;

const productsIn = (vendorid: number, categories?: string[]): Product[] =>
  (menuOf(vendorid)?.categories ?? [])
    .filter(({ name }) => !categories || categories.includes(name))
    .flatMap(({ products }) => products);

/** Suggests products for the basket. The last id is unknown on purpose, as if the product was removed from the menu. */
export function crossSell({ vendorid, lines }: OpenBasket) {
  const inBasket = new Set(lines.map(({ productid }) => productid));
  const suggested = productsIn(vendorid, SUGGESTED_FROM).filter(({ id }) => !inBasket.has(id));
  // Without this return, a basket with nothing left to suggest would still get the unknown id.
  if (!suggested.length) return [];
  // At most 11 real products and the unknown id, so 12 in total.
  return [...suggested.slice(0, 11).map(({ chainproductid }) => chainproductid), UNKNOWN_CHAIN_ID].map(
    (chainproductid) => ({ chainproductid }),
  );
}

export const exclusiveMarks = ({ lines }: OpenBasket) =>
  lines.map(({ productid }) => {
    // The defaults keep one mark per line, even for a product that is no longer on the menu.
    const { name = '', metadata = [] } = productById(productid) ?? {};
    const isExclusive = metadata.some(({ key, value }) => key === 'product-type' && value === 'exclusive');
    return { id: productid, name, isExclusive };
  });
