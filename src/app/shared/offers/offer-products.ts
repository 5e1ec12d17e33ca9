import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { findProductByProperty } from '../../../core/models/menu-lookups';
import { WithMetadata } from '../../../core/models/menu-metadata';
import { Menu } from '../../../core/models/menu.model';
import { OfferMetadata } from '../../../core/models/offer-metadata';
import { Product } from '../../../core/models/product.model';
import { uniqueBy } from '../../../core/util/unique-by';
import { OfferType } from './offer-type';

/** The products of a menu that belong to an offer. Each list has the menu's order and no duplicates. */
export interface OfferProducts {
  /** Products that the offer makes cheaper. */
  primary: Product[];
  /** Products that must be bought with a primary one. */
  conditional: Product[];
  /** Products of both lists that the bag doesn't add with their defaults, so that the member chooses the options. */
  override: Product[];
}

/**
 * Returns the products whose metadata contains the offer's `key` and `keyword`. If the metadata of a category contains
 * both, all of its products belong to the offer. The products of a bundle without a choice need only the `keyword`.
 */
export function offerProducts(offer: OfferMetadata, menu: Menu): OfferProducts {
  const productMarks = offer.key === OfferType.BUNDLENOCHOICE ? { ...offer, key: offer.keyword } : offer;
  const found: OfferProducts = { primary: [], conditional: [], override: [] };
  for (const category of menu.categories) {
    const [role] = rolesOf(category, offer);
    if (role !== undefined && category.products.length) {
      found[listFor(role)].push(...category.products);
      continue;
    }
    for (const product of category.products) {
      const roles = rolesOf(product, productMarks);
      if (!roles.length) continue;
      found[listFor(roles[0])].push(product);
      if (roles.some((entry) => entry.includes('override'))) found.override.push(product);
    }
  }
  const once = (products: Product[]) => uniqueBy(products, ({ id }) => id);
  return { primary: once(found.primary), conditional: once(found.conditional), override: once(found.override) };
}

/** Returns the products that the reward names itself, if this menu has them. */
export function namedProducts({ applicable_products: ids }: OfferMetadata, menu: Menu): Product[] {
  return ids.flatMap((id) => findProductByProperty('chainproductid', id, menu) ?? []);
}

/** Returns the bag's lines with one of the products. */
export function linesOf(products: Product[], { products: lines }: Basket): BasketProduct[] {
  return lines.filter((line) => products.some(({ id }) => id === line.productId));
}

/** Returns how many of the products are in the bag. */
export function countOf(products: Product[], basket: Basket): number {
  const lines = linesOf(products, basket);
  return lines.reduce((count, { quantity }) => count + Number(quantity), 0) || lines.length;
}

/** Returns the first digit in an offer's key, such as 3 in "bundle3"; 0 if there is none. */
export function amountIn({ key }: Pick<OfferMetadata, 'key'>): number {
  return Number(/\d/.exec(key)?.[0] ?? 0);
}

/** Returns the roles in the offer, such as "primary_product override", if the metadata contains `key` and `keyword`. */
function rolesOf({ metadata }: WithMetadata, { key, keyword }: OfferMetadata): string[] {
  const valuesOf = (name: string) =>
    (metadata ?? []).filter((entry) => entry.key?.toLowerCase() === name.toLowerCase()).map(({ value }) => value);
  return valuesOf(key).length ? valuesOf(keyword).map((value) => String(value).toLowerCase()) : [];
}

const listFor = (role: string) => (role.startsWith('primary_product') ? 'primary' : 'conditional');
