import type { Menu, Option, OptionGroup, Product } from '../ground/records';
import { storeById } from '../stores/stores';
import { STORES } from '../stores/stores.data';
import { groupsOf, optionsByChainId, productsByChainId, testKitchen } from './menu-chain';
import { placeOfOption, placeOfProduct } from './menu-ids';
import { categoryOf, groupOf, optionOf, PICTURES, productOf, type Shop } from './menu-records';
import type { CategoryRow } from './menu-rows';
import { CATEGORIES, SINGLE_USE } from './menu.data';

const TEST_KITCHEN_STORE = 114;

/** All restaurants share one menu; these do something differently. */
const DIFFERENCES: Record<number, Partial<Shop>> = {
  105: { without: [10, 1604, 1401, 1502, 1801, 1802, 1803] },
  109: { soldOut: [1706] },
  113: { prices: 1.1 },
};

export function menuOf(storeId: number): Menu | undefined {
  const restaurant = storeById(storeId);
  const shop = shopOf(storeId);
  if (!restaurant || !shop) return undefined;
  const isTestKitchen = storeId === TEST_KITCHEN_STORE;
  const categories = (rows: CategoryRow[]) =>
    rows.filter(({ id }) => !shop.without.includes(id)).map((row) => categoryOf(row, shop));
  return {
    id: storeId,
    store_id: storeId,
    imagepath: PICTURES,
    restaurant,
    categories: categories(isTestKitchen ? testKitchen : CATEGORIES),
    singleusecategories: categories(isTestKitchen ? [] : SINGLE_USE),
  };
}

export function productById(id: number): Product | undefined {
  const place = placeOf(id);
  return place && productOf(place.row, place.category, place.shop);
}

/** With nested groups inside their options. Undefined for an unknown product. */
export function optionGroupsOf(productId: number): OptionGroup[] | undefined {
  const place = placeOf(productId);
  return place && groupsOf(place.row).map((group) => groupOf(group, place.shop));
}

export function optionById(id: number): Option | undefined {
  const { storeId, chainId } = placeOfOption(id);
  const shop = shopOf(storeId);
  const found = optionsByChainId.get(chainId);
  return shop && found && optionOf(found.option, found.group, shop);
}

function shopOf(id: number): Shop | undefined {
  return STORES.some((store) => store.id === id)
    ? { id, without: [], soldOut: [], prices: 1, ...DIFFERENCES[id] }
    : undefined;
}

function placeOf(productId: number) {
  const { storeId, chainId } = placeOfProduct(productId);
  const shop = shopOf(storeId);
  const product = productsByChainId.get(chainId);
  if (!shop || !product) return undefined;
  const isSoldHere =
    testKitchen.includes(product.category) === (shop.id === TEST_KITCHEN_STORE) &&
    !shop.without.includes(product.row.id) &&
    !shop.without.includes(product.category.id);
  return isSoldHere ? { ...product, shop } : undefined;
}
