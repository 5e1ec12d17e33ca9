import { formatCurrency } from '@angular/common';
import { Product } from '../../core/models/product.model';

export const price = (amount: number) => formatCurrency(amount, 'en-US', '$');

/** What stands under the name of a product: "$8.49" and "480 - 620 cals". What is free or unknown is left out. */
export function priceAndCalories({ cost, basecalories, maxcalories }: Product): string[] {
  const calories = [basecalories, maxcalories].filter(Boolean).join(' - ');
  return [cost ? price(cost) : '', calories ? `${calories} cals` : ''].filter(Boolean);
}
