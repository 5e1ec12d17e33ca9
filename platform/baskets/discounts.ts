/*
 * Works out how much a coupon or a reward takes off a basket. A reward's `externalreference` is
 * looked up in both `REWARDS` and `OFFERS`, and a match in `REWARDS` wins. For an offer, the lines
 * become ascending lists of unit prices, and the offer's `key` picks the formula that reads them.
 * A result of `null` means that the basket lacks the items, while 0 is a valid discount.
 */
import { cents, sum } from '../ground/money';
import type { BasketReward, Line } from '../ground/records';
import { productById } from '../menu/menu';
import { OFFERS, REWARDS } from '../menu/offers.data';

interface Coupon {
  description: string;
  amount: (subtotal: number) => number;
  /** the only state where the coupon is valid */
  state?: string;
  expired?: boolean;
}

export const COUPONS: Record<string, Coupon> = {
  SAVE5: { description: '$5 off your order', amount: () => 5 },
  HALF: { description: 'Half off your order', amount: (subtotal) => subtotal / 2, state: 'OH' },
  OLD: { description: 'Last summer', amount: () => 0, expired: true },
};

/**
 * The code must be a key of `COUPONS`, because an unknown one throws here. `state` and `expired`
 * play no part in the amount.
 */
export const couponAmount = (code: string, subtotal: number) => cents(COUPONS[code].amount(subtotal));

/** Prices of single items, the cheapest first. */
interface Items {
  /**
   * One entry per unit, so a line with quantity 3 adds its price three times.
   */
  primary: number[];
  conditional: number[];
  /** number of lines with primary items */
  lines: number;
  subtotal: number;
}

/** The discount by kind of offer; `null` if its items are missing. */
const AMOUNTS: Record<string, (items: Items) => number | null> = {
  freex: ({ primary }) => primary[0] ?? null,
  // The dearest item ends up costing 4: for prices 3 and 7 the discount is 3. An item below 4
  // gives 0, never a surcharge.
  x4: ({ primary }) => (primary.length ? Math.max(0, primary.at(-1)! - 4) : null),
  freexwy: ({ primary, conditional }) => (primary.length && conditional.length ? primary[0] : null),
  bogo: ({ primary }) => (primary.length > 1 ? primary[0] : null),
  // Counts lines, not units, so a single line with quantity 2 does not qualify.
  bogo2forChoice: ({ primary, lines }) => (lines > 1 ? primary[0] / 2 : null),
  // Takes the three dearest units, or fewer if there are not as many: 2, 5, 6 and 8 give 19 * 0.2
  // = 3.8.
  uptox3: ({ primary }) => (primary.length ? sum(primary.slice(-3)) * 0.2 : null),
  bundle3: ({ primary }) => (primary.length > 2 ? sum(primary.slice(-3)) * 0.25 : null),
  bundlenochoice: ({ primary, lines }) => (lines > 2 ? sum(primary.slice(-3)) * 0.25 : null),
  td: ({ subtotal }) => subtotal * 0.1,
};
const WITHOUT_ITEMS = 2;

/** The discount of a reward on these lines; `null` if its items are missing. */
export function rewardAmount({ externalreference }: BasketReward, lines: Line[]): number | null {
  const offer = OFFERS.find(({ id }) => id === Number(externalreference));
  // A percentage off the whole order can be applied to an empty basket.
  if (!lines.length) return offer?.key === 'td' ? 0 : null;
  const products = lines.map((line) => ({ line, product: productById(line.productid)! }));
  const bought = REWARDS.find(({ id }) => id === Number(externalreference));
  // A reward with a product list takes off the cheapest matching unit. One without a list takes
  // off a fixed amount.
  if (bought) {
    const meant = products.filter(({ product }) => bought.products?.includes(product.chainproductid));
    return bought.products ? (unitPrices(meant)[0] ?? null) : (bought.takesOff ?? 0);
  }
  if (!offer?.key) return WITHOUT_ITEMS;
  const { primary = [], override = [], conditional = [], category } = offer;
  const chosen = products.filter(
    ({ product }) =>
      [...primary, ...override].includes(product.chainproductid) || (category && category === product.category_id),
  );
  const amount = AMOUNTS[offer.key]({
    primary: unitPrices(chosen),
    conditional: unitPrices(products.filter(({ product }) => conditional.includes(product.chainproductid))),
    lines: chosen.length,
    subtotal: sum(lines.map(({ totalcost }) => totalcost)),
  });
  return amount === null ? null : cents(amount);
}

/**
 * The comparison function is needed because the default sort compares numbers as text and would
 * put 10 before 9.
 */
const unitPrices = (products: { line: Line }[]) =>
  products
    .flatMap(({ line }) => Array<number>(line.quantity).fill(line.costperproduct))
    .sort((one, other) => one - other);
