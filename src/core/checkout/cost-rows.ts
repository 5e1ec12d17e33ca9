import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { toUSD } from '../util/number';

export type CostKind = 'subtotal' | 'discount' | 'delivery' | 'fee' | 'tip' | 'tax' | 'other' | 'total';

/** One line of a bill. A discount counts down. */
export interface CostRow {
  kind: CostKind;
  label: string;
  amount: number;
  /** What the applied reward costs the member, such as "-150". */
  stars?: string;
}

/** A placed order no longer tells which coupon or reward made its discount. */
type Bill = Basket | (Order & Partial<Pick<Basket, 'coupon' | 'appliedrewards' | 'discountlabel'>>);

/**
 * What the guest pays and of what it is made up, the total last. The rows before it always add up to it, wherever they are
 * shown, printed or sent: a place with other labels goes by `kind`.
 */
export function costRows(basket: Bill, starCost = ''): CostRow[] {
  const { subtotal, salestax, tip, total, fees, customerhandoffcharge } = basket;
  const rows: CostRow[] = [];
  const add = (kind: CostKind, label: string, amount?: number | null) => {
    if (amount) rows.push({ kind, label, amount: toUSD(amount) });
  };

  if (subtotal != null) rows.push({ kind: 'subtotal', label: 'Subtotal', amount: subtotal });
  rows.push(...discountRow(basket, starCost));
  add('delivery', 'Delivery Fee', customerhandoffcharge);
  for (const { description, amount } of fees ?? [])
    rows.push({ kind: 'fee', label: description, amount: toUSD(amount) });
  add('tip', 'Tip', tip);
  if (salestax != null && subtotal != null) rows.push({ kind: 'tax', label: 'Tax', amount: salestax });
  // What the platform charges without naming it.
  if (subtotal != null) add('other', 'Other Adjustments', toUSD((total ?? 0) - sumOf(rows)));
  return [...rows, { kind: 'total', label: 'Order Total', amount: total ?? 0 }];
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
