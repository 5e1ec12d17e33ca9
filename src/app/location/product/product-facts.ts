import type { ProductDetailBase } from '../../../core/product/product-detail.base';

/** "710 cals", or "600 - 900 cals" for a product whose options differ. Empty when the restaurant doesn't tell. */
export function calories(
  { categoryProduct, baseCalories, maxCalories }: ProductDetailBase,
  quantity = 1,
  unit = 'cals',
): string {
  if (categoryProduct().nocaloriesprovided) return '';
  const range = new Set([baseCalories(), maxCalories() || baseCalories()]);
  return `${[...range].map((amount) => amount * quantity).join(' - ')} ${unit}`;
}
