import type { Product } from '../../core/models/product.model';

// Not Angular's `formatCurrency()`, because the outline of the menu also shows prices, before Angular is loaded.
const DOLLARS = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' });

export const price = (amount: number) => DOLLARS.format(amount);

/** Returns the price and the calories as texts: "$8.49", "480 - 620 cals". Omits what is free or unknown. */
export function priceAndCalories({
  cost,
  basecalories,
  maxcalories,
}: Pick<Product, 'cost' | 'basecalories' | 'maxcalories'>): string[] {
  const calories = [basecalories, maxcalories].filter(Boolean).join(' - ');
  return [cost ? price(cost) : '', calories ? `${calories} cals` : ''].filter(Boolean);
}
