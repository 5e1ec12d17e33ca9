import { formatCurrency } from '@angular/common';
import { Product } from '../../core/models/product.model';

export const price = (amount: number) => formatCurrency(amount, 'en-US', '$');

/** The line under the name of a product: "$8.49 | 480 - 620 cals". What is free or unknown is left out. It breaks at the "|". */
export function priceAndCalories({ cost, basecalories, maxcalories }: Product): string {
  const calories = [basecalories, maxcalories].filter(Boolean).join(' - ');
  return [cost ? price(cost) : '', calories ? `${calories} cals`.replaceAll(' ', '\u00a0') : '']
    .filter(Boolean)
    .join(' | ');
}
