import { Basket } from '../models/basket.model';
import { CostKind, costRows } from './cost-rows';

const LABELS: Partial<Record<CostKind, string>> = { subtotal: 'SubTotal', total: 'Total' };

/** Returns the HTML for the kiosk's printer; an empty text for an empty basket. */
export function kioskReceipt(basket: Basket): string {
  if (basket.isEmpty()) return '';
  const lines = basket.products.map(
    ({ name, totalcost }) => `<span>${escaped(name)}: ${totalcost.toFixed(2)}</span><br>`,
  );
  const sums = costRows(basket).map(
    ({ kind, label, amount }) => `<h4>${escaped(LABELS[kind] ?? label)}: ${amount.toFixed(2)}</h4>`,
  );
  return `<h2>This is the receipt</h2><br>${lines.join('')}${sums.join('<br>')}`;
}

/** Escapes names from menus and coupons, because they may contain markup. */
function escaped(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
}
