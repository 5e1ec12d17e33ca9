/*
 * Builds the menu of one restaurant and finds single products or their options in the chain-wide
 * data. A product id is split into a store id and a chain id; the row found by chain id is then
 * shaped for that store. An unknown store, an unknown product or one that the store doesn't sell
 * gives `undefined`, and callers pass that on.
 */
import type { Menu, OptionGroup, Product } from '../ground/records';
import { kitchenDataOf, storeById } from '../stores/stores';
import { STORES } from '../stores/stores.data';
import { groupsOf, productsByChainId, testKitchen } from './menu-chain';
import { readProductId } from './menu-ids';
import { categoryOf, groupOf, PICTURES, productOf, type MenuOwner } from './menu-records';
import type { CategoryRow } from './menu-rows';
import { CATEGORIES, SINGLE_USE } from './menu.data';

export function menuOf(storeId: number): Menu | undefined {
  const restaurant = storeById(storeId);
  const shop = shopOf(storeId);
  if (!restaurant || !shop) return undefined;
  const categories = (rows: CategoryRow[]) =>
    rows.filter(({ id }) => !shop.without.includes(id)).map((row) => categoryOf(row, shop));
  return {
    id: storeId,
    store_id: storeId,
    imagepath: PICTURES,
    restaurant,
    categories: categories(shop.isTestKitchen ? testKitchen : CATEGORIES),
    singleusecategories: categories(shop.isTestKitchen ? [] : SINGLE_USE),
  };
}

export function productById(id: number): Product | undefined {
  const sold = soldProduct(id);
  return sold && productOf(sold.row, sold.category, sold.shop);
}

/** Includes nested groups. Returns `undefined` if the restaurant doesn't have the product. */
export function optionGroupsOf(productId: number): OptionGroup[] | undefined {
  const sold = soldProduct(productId);
  return sold && groupsOf(sold.row).map((group) => groupOf(group, sold.shop));
}

/**
 * Checks `STORES` first, so `kitchenDataOf` is asked only about listed stores.
 */
function shopOf(id: number): MenuOwner | undefined {
  return STORES.some((store) => store.id === id) ? { id, ...kitchenDataOf(id).menu } : undefined;
}

/** Finds a product's row and the restaurant that sells it. */
function soldProduct(productId: number) {
  const { storeId, chainId } = readProductId(productId);
  const shop = shopOf(storeId);
  const product = productsByChainId.get(chainId);
  if (!shop || !product) return undefined;
  // Both sides of `===` are booleans: test categories are sold only in a test kitchen, and other
  // categories only outside one. `without` mixes product and category ids, so both are looked up
  // in it.
  const isSoldHere =
    testKitchen.includes(product.category) === shop.isTestKitchen &&
    !shop.without.includes(product.row.id) &&
    !shop.without.includes(product.category.id);
  return isSoldHere ? { ...product, shop } : undefined;
}
