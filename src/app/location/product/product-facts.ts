import type { ProductDetailBase } from '../../../core/product/product-detail.base';

/** Returns "710 cals", or "600 - 900 cals" if the options differ; "" if the restaurant has no data. */
export function calories(
  { categoryProduct, baseCalories, maxCalories }: ProductDetailBase,
  quantity = 1,
  unit = 'cals',
): string {
  if (categoryProduct().nocaloriesprovided) return '';
  const range = new Set([baseCalories(), maxCalories() || baseCalories()]);
  return `${[...range].map((amount) => amount * quantity).join(' - ')} ${unit}`;
}
