import type { Basket } from './basket.model';
import type { Category } from './category.model';
import { metadataValue } from './menu-metadata';
import type { Menu } from './menu.model';
import type { ModifierOption, OptionGroup } from './option-group.model';
import type { Product } from './product.model';

/** Lines name their product in one of two ways. */
interface ProductReference {
  productId?: number;
  productid?: number;
}

/** The first product whose field has this value. Of nested categories only the innermost are searched. */
export function findProductByProperty(
  property: keyof Product,
  value: unknown,
  menu: Menu | null | undefined,
): Product | undefined {
  const search = (categories: Category[]): Product | undefined => {
    for (const { categories: children, products } of categories) {
      const found = children?.length ? search(children) : products?.find((product) => product[property] === value);
      if (found) return found;
    }
    return undefined;
  };
  return Array.isArray(menu?.categories) ? search(menu.categories) : undefined;
}

/** What the menu says of a line; nothing when it no longer has the product. */
export function menuProductOf(line: ProductReference, menu: Menu | null | undefined): Product | undefined {
  return findProductByProperty('id', line.productId ?? line.productid, menu);
}

/** Whether something of the category can be had at the time of the order. */
export function isServed({ products }: Category, basket: Basket | null | undefined): boolean {
  return !basket || !products?.length || products.some((product) => product.isAvailable(basket));
}

/** The categories among which a guest chooses, without those that are reached by their own address only. */
export function listedCategories(menu: Menu | null | undefined): Category[] {
  // Single-use items come in twice.
  const categories = [...new Set(menu?.categories)];
  return categories.filter((category) => metadataValue(category, 'hidden') === undefined);
}

/** The category that a menu opens on: of those listed the first that is served at the time of the order, else the first. */
export function firstShown(menu: Menu | null | undefined, basket: Basket | null | undefined): Category | undefined {
  const listed = listedCategories(menu);
  return listed.find((category) => isServed(category, basket)) ?? listed[0] ?? menu?.categories[0];
}

/** The first option whose field has this value: a group's own options, then those nested under them, then the next group. */
export function findOptionByProperty(
  property: keyof ModifierOption,
  value: unknown,
  groups: OptionGroup[] | null | undefined,
): ModifierOption | undefined {
  if (!Array.isArray(groups)) return undefined;
  for (const { options } of groups) {
    const found = options?.find((option) => option[property] === value);
    if (found) return found;
    for (const option of options ?? []) {
      const nested = findOptionByProperty(property, value, option.modifiers);
      if (nested) return nested;
    }
  }
  return undefined;
}
