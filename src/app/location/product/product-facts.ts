import { Product } from '../../../core/models/product.model';
import { price } from '../../shared/price-and-calories';

/** "710 cals", or "600 - 900 cals" for a product whose options differ. Empty when the restaurant doesn't tell. */
export function calories({ nocaloriesprovided }: Product, base: number, most: number, quantity = 1): string {
  if (nocaloriesprovided) return '';
  const range = most && most !== base ? [base, most] : [base];
  return `${range.map((amount) => amount * quantity).join(' - ')} cals`;
}

/** For screen readers, when the guest has changed something. */
export const spokenTotal = ({ name }: Product, quantity: number, cost: number, energy = '') =>
  [`${quantity} ${name}`, price(cost), energy].filter(Boolean).join(', ');
