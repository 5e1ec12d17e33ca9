import type { Basket } from './basket.model';
import type { Category } from './category.model';
import { metadataValue } from './menu-metadata';
import type { Menu } from './menu.model';
import type { ModifierOption, OptionGroup } from './option-group.model';
import type { Product } from './product.model';

/** The menu product's id of a line, under either name. */
interface ProductReference {
  productId?: number | null;
  productid?: number | null;
}

/** Finds the first product with this value. Searches only categories without sub-categories. */
export function findProductByProperty(
  property: keyof Product,
  value: unknown,
  menu: Menu | null | undefined,
): Product | undefined {
  const search = (categories: Category[]): Product | undefined => {
    for (const { categories: children, products } of categories) {
      const found = children.length ? search(children) : products.find((product) => product[property] === value);
      if (found) return found;
    }
    return undefined;
  };
  return Array.isArray(menu?.categories) ? search(menu.categories) : undefined;
}

/** The menu's product of a line; `undefined` if the menu doesn't have it. */
export function menuProductOf(line: ProductReference, menu: Menu | null | undefined): Product | undefined {
  return findProductByProperty('id', line.productId ?? line.productid, menu);
}

/** Whether any product is available at the time of the order, or now if there is no order; `true` without products. */
export function hasAvailableProduct({ products }: Category, basket: Basket | null | undefined): boolean {
  return !products.length || products.some((product) => product.isAvailable(basket));
}

/** The categories in the menu's navigation. Those with the key "hidden" aren't listed, but have a URL. */
export function listedCategories(menu: Menu | null | undefined): Category[] {
  // Categories of single-use items occur twice.
  const categories = [...new Set(menu?.categories)];
  return categories.filter((category) => metadataValue(category, 'hidden') === undefined);
}

/** The category that opens first: the first listed one that is available for the order, else the first one. */
export function initialCategory(
  menu: Menu | null | undefined,
  basket: Basket | null | undefined,
): Category | undefined {
  const listed = listedCategories(menu);
  return listed.find((category) => hasAvailableProduct(category, basket)) ?? listed[0] ?? menu?.categories[0];
}

/**
 * Finds the first option with this value. Searches a group's options, then the groups nested in them, then the next
 * group.
 */
export function findOptionByProperty(
  property: keyof ModifierOption,
  value: unknown,
  groups: OptionGroup[] | null | undefined,
): ModifierOption | undefined {
  if (!Array.isArray(groups)) return undefined;
  for (const { options } of groups) {
    const found = options.find((option) => option[property] === value);
    if (found) return found;
    for (const option of options) {
      const nested = findOptionByProperty(property, value, option.modifiers);
      if (nested) return nested;
    }
  }
  return undefined;
}
