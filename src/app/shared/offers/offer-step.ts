import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { OfferMetadata } from '../../../core/models/offer-metadata';
import { OloReward } from '../../../core/models/olo-reward.model';
import { Product } from '../../../core/models/product.model';
import { OfferProducts, amountIn, countOf, linesOf, namedProducts, offerProducts } from './offer-products';
import { OfferType } from './offer-type';

export interface MissingItem {
  product: Product;
  /** Whether the member must choose the options, even if there are defaults. */
  needsChoice: boolean;
}

/** Parameters of the page on which the member picks the offer's items. */
export interface PickParams {
  selectAmount?: number;
  addAmount?: number;
  bundle?: true;
  overrideDefault?: true;
}

/** The next step for a reward that the member has selected. */
export type OfferStep =
  /** No item needs to be added. */
  | { kind: 'apply' }
  /** The restaurant doesn't sell all that the offer needs. */
  | { kind: 'not-sold' }
  /** These `items` are missing, each with its own entry. */
  | { kind: 'add'; items: MissingItem[]; asksFirst: boolean }
  /** The member picks among the offer's products. */
  | { kind: 'pick'; params: PickParams; asksFirst: boolean }
  /** The bag needs another item first: this product, one of the offer's `conditional` products, or anything. */
  | { kind: 'shop'; for: Product | 'partner' | 'anything' };

/** The input of an offer's rule. */
interface Situation extends OfferProducts {
  basket: Basket;
  /** The number of items in the offer's key; 0 if there is none. */
  amount: number;
  /** How many of the offer's primary products are in the bag. */
  count: number;
}

const APPLY: OfferStep = { kind: 'apply' };
const NOT_SOLD: OfferStep = { kind: 'not-sold' };

/** Returns the next step for an offer. `basket` needs its lines, which a basket from storage doesn't have. */
export function nextOfferStep(reward: Pick<OloReward, 'label' | 'meta_data'>, menu: Menu, basket: Basket): OfferStep {
  if (basket.appliedrewards?.length || basket.discounts?.some(({ description }) => description === reward.label)) {
    return APPLY;
  }
  const offer = reward.meta_data;
  const step = offer ? stepOf(offer, menu, basket) : APPLY;
  // An empty bag has nothing that the offer could make cheaper.
  return step.kind === 'apply' && !basket.isFilled() ? { kind: 'shop', for: 'anything' } : step;
}

function stepOf(offer: OfferMetadata, menu: Menu, basket: Basket): OfferStep {
  if (offer.type === 'purchased' && offer.applicable_products.length) return productReward(offer, menu, basket);
  const rule = offer.keyword ? ruleFor(offer.key) : undefined;
  if (!rule) return APPLY;
  const products = offerProducts(offer, menu);
  const count = countOf(products.primary, basket);
  return rule({ ...products, basket, count, amount: amountIn(offer) });
}

function ruleFor(key: string): ((situation: Situation) => OfferStep) | undefined {
  if (key.startsWith('uptox')) return several({});
  if (key === OfferType.BUNDLENOCHOICE) return wholeSet;
  if (key.startsWith(OfferType.BUNDLE)) return several({ bundle: true });
  const rule = Object.hasOwn(RULES, key) ? RULES[key] : undefined;
  return rule && ((situation) => (situation.primary.length ? rule(situation) : NOT_SOLD));
}

const RULES: Record<string, (situation: Situation) => OfferStep> = {
  [OfferType.FREEX]: (now) => {
    if (now.count) return APPLY;
    return now.primary.length > 1 ? pick() : add(now, now.primary);
  },

  /** If the product needs choices, the member adds a new one, even if the bag already has one. */
  [OfferType.X4]: (now) => {
    if (now.count && !isOverridden(now, now.primary[0])) return APPLY;
    return now.primary.length > 1 ? pick({}, { asksFirst: true }) : add(now, now.primary);
  },

  [OfferType.FREEXWY]: (now) => {
    const { primary, conditional, basket } = now;
    if (primary.length === 1 && conditional.length === 1) return freeItemWithPaidItem(now);
    if (!conditional.length && !basket.isFilled()) return { kind: 'shop', for: 'anything' };
    // Without a conditional product, any purchase is enough.
    if (conditional.length && !linesOf(conditional, basket).length) {
      return { kind: 'shop', for: conditional.length === 1 ? conditional[0] : 'partner' };
    }
    if (now.count && (primary.length > 1 || !isOverridden(now, primary[0]))) return APPLY;
    return primary.length > 1 ? pick({}, { asksFirst: true }) : add(now, primary);
  },

  [OfferType.BOGO]: (now) => {
    const { primary, basket, count } = now;
    if (count > 1) return APPLY;
    if (count === 1) {
      const [{ productId }] = linesOf(primary, basket);
      return add(
        now,
        primary.filter(({ id }) => id === productId),
      );
    }
    return primary.length > 1 ? pick({ addAmount: 2 }, { asksFirst: true }) : add(now, [primary[0], primary[0]]);
  },

  /** A line counts as one choice, even if its quantity is two. */
  [OfferType.BOGO2FORCHOICE]: ({ primary, override, basket }) => {
    const selectAmount = 2 - linesOf(primary, basket).length;
    if (selectAmount <= 0) return APPLY;
    return pick({ selectAmount, ...(override.length && { overrideDefault: true }) }, { asksFirst: true });
  },
};

/** Returns the rule for an offer with several items that the member selects. */
function several(params: PickParams) {
  return ({ primary, amount, count }: Situation): OfferStep => {
    if (count >= amount) return APPLY;
    return primary.length ? pick({ selectAmount: amount - count, ...params }, { asksFirst: true }) : NOT_SOLD;
  };
}

/** The rule for an offer that needs one of each of its products. */
function wholeSet(now: Situation): OfferStep {
  const missing = now.primary.filter((product) => !countOf([product], now.basket));
  return missing.length ? add(now, missing) : APPLY;
}

/** The rule for a free item with another item that must be bought. */
function freeItemWithPaidItem(now: Situation): OfferStep {
  const [[primary], [conditional]] = [now.primary, now.conditional];
  const missing = [primary, conditional].filter((product) => !countOf([product], now.basket));
  if (!missing.length) return APPLY;
  // Ask before the member must choose the options of a product that costs money.
  const asksFirst = missing.includes(conditional) && isOverridden(now, conditional);
  return { ...add(now, missing), asksFirst };
}

/** The rule for a reward that consists of certain products. Adds those on the menu that aren't in the bag. */
function productReward(offer: OfferMetadata, menu: Menu, basket: Basket): OfferStep {
  const missing = namedProducts(offer, menu).filter((product) => !countOf([product], basket));
  return missing.length ? add({ override: [] }, missing) : APPLY;
}

function isOverridden({ override }: Pick<OfferProducts, 'override'>, { id }: Product): boolean {
  return override.some((product) => product.id === id);
}

function add(now: Pick<OfferProducts, 'override'>, products: Product[]) {
  const items = products.map((product) => ({ product, needsChoice: isOverridden(now, product) }));
  return { kind: 'add' as const, items, asksFirst: false };
}

function pick(params: PickParams = {}, { asksFirst = false } = {}): OfferStep {
  return { kind: 'pick', params, asksFirst };
}
