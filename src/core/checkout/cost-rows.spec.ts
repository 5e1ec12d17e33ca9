import { Basket } from '../models/basket.model';
import { toUSD } from '../util/number';
import { costRows } from './cost-rows';

const reward = { reference: 'r1', label: 'Maple-Salt Fries' };
const coupon = { couponcode: 'HALF' };

test.each<[string, object, string, string[]]>([
  ['nothing but food', { subtotal: 10, salestax: 0, total: 10 }, '', ['Subtotal 10', 'Tax 0']],
  [
    'a delivery with all kinds of costs',
    {
      subtotal: 15.98,
      discount: 5,
      discounts: [{ amount: 3 }, { amount: 2 }],
      coupon,
      customerhandoffcharge: 4.99,
      fees: [
        { description: 'Bag fee', amount: 0.1 },
        { description: 'Service fee', amount: 0 },
      ],
      tip: 2,
      salestax: 0.82,
      total: 18.89,
    },
    '',
    ['Subtotal 15.98', 'Promo "HALF" -5', 'Delivery Fee 4.99', 'Bag fee 0.1', 'Service fee 0', 'Tip 2', 'Tax 0.82'],
  ],
  [
    'a reward that costs stars',
    { subtotal: 15.47, discount: 2.99, appliedrewards: [reward], salestax: 0.87, total: 13.35 },
    '-150',
    ['Subtotal 15.47', 'Maple-Salt Fries Reward -2.99 (-150)', 'Tax 0.87'],
  ],
  [
    'an offer whose discounts are not summed up',
    { subtotal: 9, discounts: [{ amount: 1 }, { amount: 0.5 }], appliedrewards: [reward], total: 7.5 },
    '',
    ['Subtotal 9', 'Maple-Salt Fries Offer -1.5'],
  ],
  [
    'a discount that the restaurant gives to all',
    { subtotal: 9, discount: 1, discounts: [{ description: 'Happy Hour', amount: 1 }], total: 8 },
    '',
    ['Subtotal 9', 'Happy Hour -1'],
  ],
  [
    'a charge without a name',
    { subtotal: 0.1, tip: 0.2, total: 1.3 },
    '',
    ['Subtotal 0.1', 'Tip 0.2', 'Other Adjustments 1'],
  ],
])('%s adds up', (_, data, starCost, lines) => {
  const rows = costRows(new Basket({ id: 'b1', ...data }), starCost);
  const total = rows.pop()!;
  expect(rows.map(({ label, amount, stars }) => `${label} ${amount}${stars ? ` (${stars})` : ''}`)).toEqual(lines);
  expect(toUSD(rows.reduce((sum, { amount }) => sum + amount, 0))).toBe(total.amount);
});
