import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { toUSD } from '../util/number';

export type CostKind = 'subtotal' | 'discount' | 'delivery' | 'fee' | 'tip' | 'tax' | 'other' | 'total';

/** A row of the cost summary. Discounts are negative. */
export interface CostRow {
  kind: CostKind;
  label: string;
  amount: number;
  /** The points that the applied reward costs, such as "-150". */
  stars?: string;
}

/** A basket, or a placed order, which no longer contains its coupon or reward. */
type Bill = Partial<Basket> | Partial<Order & Pick<Basket, 'coupon' | 'appliedrewards' | 'discountlabel'>>;

/**
 * Returns the costs of an order, with the total last. If the subtotal is known, the other rows add up to the total. To
 * show other labels, use `kind`. With `awaitsTip`, a tip of 0 has a row, too.
 */
export function costRows(basket: Bill, starCost = '', { awaitsTip = false } = {}): CostRow[] {
  const { subtotal, salestax, tip, total, fees, customerhandoffcharge } = basket;
  const rows: CostRow[] = [];
  const add = (kind: CostKind, label: string, amount?: number | null) => {
    if (amount) rows.push({ kind, label, amount: toUSD(amount) });
  };

  if (subtotal != null) rows.push({ kind: 'subtotal', label: 'Subtotal', amount: toUSD(subtotal) });
  rows.push(...discountRow(basket, starCost));
  add('delivery', 'Delivery Fee', customerhandoffcharge);
  for (const { description, amount } of fees ?? [])
    rows.push({ kind: 'fee', label: description, amount: toUSD(amount) });
  add('tip', 'Tip', tip);
  if (awaitsTip && !tip) rows.push({ kind: 'tip', label: 'Tip', amount: 0 });
  if (salestax != null && subtotal != null) rows.push({ kind: 'tax', label: 'Tax', amount: toUSD(salestax) });
  // Amounts that the platform charges without naming them.
  if (subtotal != null) add('other', 'Other Adjustments', toUSD((total ?? 0) - sumOf(rows)));
  return [...rows, { kind: 'total', label: 'Order Total', amount: toUSD(total ?? 0) }];
}

function discountRow(basket: Bill, starCost: string): CostRow[] {
  const { coupon, discounts, discountlabel } = basket;
  const hasReward = !!basket.appliedrewards?.length;
  const amount = basket.discount ?? (discounts ?? []).reduce((sum, discount) => sum + discount.amount, 0);
  if (!coupon && !hasReward && !amount) return [];
  let label = discounts?.[0]?.description || 'Discount';
  if (coupon) label = `Promo "${coupon.couponcode}"`;
  else if (hasReward) label = `${discountlabel} ${starCost ? 'Reward' : 'Offer'}`;
  const row: CostRow = { kind: 'discount', label, amount: toUSD(-amount) };
  return [hasReward && starCost ? { ...row, stars: starCost } : row];
}

function sumOf(rows: CostRow[]): number {
  return rows.reduce((sum, { amount }) => sum + amount, 0);
}
