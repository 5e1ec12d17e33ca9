import { formatCurrency } from '@angular/common';
import { Product } from '../../core/models/product.model';

export const price = (amount: number) => formatCurrency(amount, 'en-US', '$');

/** Returns the price and the calories as texts: "$8.49", "480 - 620 cals". Omits what is free or unknown. */
export function priceAndCalories({ cost, basecalories, maxcalories }: Product): string[] {
  const calories = [basecalories, maxcalories].filter(Boolean).join(' - ');
  return [cost ? price(cost) : '', calories ? `${calories} cals` : ''].filter(Boolean);
}
