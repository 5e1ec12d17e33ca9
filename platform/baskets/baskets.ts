/*
 * Creates and opens baskets, and turns the stored form into the one for responses. The state holds
 * the guest's choices, while sums, lead times and custom fields are worked out in `basketOf` each
 * time, so a change elsewhere only has to store its inputs. `sumsOf` does the money part and also
 * serves the check of the delivery minimum. Baskets live in `state.baskets`: `createBasket` puts
 * them in, and `openBasket` guards the way back.
 */
import { clock, fromWallClock, HOUR, MINUTE, wallClock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { cents, sum } from '../ground/money';
import type { Basket, BasketReward, Line, Store } from '../ground/records';
import { nextId, secretId, type Member, type OpenBasket, type State } from '../ground/state';
import { basketRewardsOf } from '../members/offers';
import { kitchenDataOf, storeById } from '../stores/stores';
import { couponAmount, COUPONS, rewardAmount } from './discounts';
import { lineOf } from './lines';
import { crossSell, exclusiveMarks } from './suggestions';

const DISPATCH_CHARGE = 4.99;
const GUEST_BASKET_LASTS = 4 * HOUR;
const CURBSIDE_ONLY = 'curbsidepickupordersonly';

export function storeOf({ vendorid }: { vendorid: number }): Store {
  const store = storeById(vendorid);
  if (!store) throw Refusal.notFound('There is no such restaurant.');
  return store;
}

export function createBasket(state: State, vendorid: number, memberId: string | null): OpenBasket {
  // Called only for its throw: an unknown restaurant must not leave a basket in the state.
  storeOf({ vendorid });
  const basket: OpenBasket = {
    id: secretId('b', nextId(state)),
    vendorid,
    memberId,
    timemode: 'asap',
    deliverymode: kitchenDataOf(vendorid).modes[0] ?? 'pickup',
    timewanted: null,
    lines: [],
    tip: 0,
    couponcode: null,
    reward: null,
    deliveryaddress: null,
    customvalues: {},
    changedAt: clock.now().getTime(),
    submitted: false,
    submissions: 0,
    replaces: null,
  };
  state.baskets.set(basket.id, basket);
  return basket;
}

/** Finds a basket. Throws if it is unknown, ordered, expired or another member's. */
export function openBasket(state: State, id: string, member: Member | null): OpenBasket {
  const basket = state.baskets.get(id);
  if (!basket) throw Refusal.notFound('There is no such basket.');
  if (basket.submitted) throw Refusal.ordering(209);
  // A guest has no id to match, so a member's basket is refused for guests as well.
  if (basket.memberId && basket.memberId !== member?.id) throw Refusal.ordering(101);
  // Only guest baskets expire, counted from the last change. The first request after more than
  // four hours deletes the basket.
  if (!basket.memberId && clock.now().getTime() - basket.changedAt > GUEST_BASKET_LASTS) {
    state.baskets.delete(id);
    throw Refusal.notFound('This basket has ended.');
  }
  return basket;
}

export const isDelivery = (mode: string) => mode === 'delivery' || mode === 'dispatch';

/**
 * Counts pieces, not lines: lines of 2 and 1 give 3, which makes `basketOf` use `lead[1]`.
 */
export const itemCount = ({ lines }: OpenBasket) => sum(lines.map(({ quantity }) => quantity));

/** The rewards of the basket's member; none for a guest. */
export function rewardsFor({ members }: State, { memberId }: OpenBasket): BasketReward[] {
  const member = members.get(memberId ?? '');
  return member ? basketRewardsOf(member) : [];
}

/** The basket for a response, with computed sums. */
export function basketOf(open: OpenBasket, now = clock.now()): Basket {
  const store = storeOf(open);
  const { lead, suggestedTip } = kitchenDataOf(open.vendorid);
  const products = open.lines.map(lineOf);
  const minutes = itemCount(open) > 2 ? lead[1] : lead[0];
  // Minutes are added before the conversion to local time, so the date moves too: 23:50 and 20
  // minutes give 00:10 on the next day.
  const earliestreadytime = wallClock(new Date(now.getTime() + minutes * MINUTE), store.utcoffset);
  return {
    id: open.id,
    vendorid: open.vendorid,
    timemode: open.timemode,
    deliverymode: open.deliverymode,
    timewanted: open.timewanted,
    readytime: open.timemode === 'asap' ? earliestreadytime : null,
    earliestreadytime,
    leadtimeestimateminutes: minutes,
    ...sumsOf(open, store, products),
    coupon: open.couponcode ? { couponcode: open.couponcode, description: COUPONS[open.couponcode].description } : null,
    appliedrewards: open.reward ? [{ ...open.reward, applied: true }] : [],
    donations: [],
    allowstip: store.supportstip,
    suggestedtippercentage: suggestedTip,
    deliveryaddress: open.deliveryaddress,
    customfields: fieldsOf(open, store),
    products,
    maximumbasketquantity: null,
    gorvel: {
      cross_sell: crossSell(open),
      cross_sell_source_used: 'sample',
      products: exclusiveMarks(open),
    },
  };
}

/** The total and its parts. */
export function sumsOf(open: OpenBasket, store: Store, products: Line[]) {
  const { taxRate, bagFee } = kitchenDataOf(open.vendorid);
  const subtotal = cents(sum(products.map(({ totalcost }) => totalcost)));
  const discounts = discountsOf(open, products, subtotal);
  const discount = cents(sum(discounts.map(({ amount }) => amount)));
  // Fees of 0 are left out, so a pickup order lists no delivery fee.
  const fees = [
    { description: 'Bag fee', amount: bagFee, note: '' },
    { description: 'Delivery fee', amount: open.deliverymode === 'delivery' ? store.deliveryfee : 0, note: '' },
  ].filter(({ amount }) => amount);
  const totalfees = cents(sum(fees.map(({ amount }) => amount)));
  // Charged beside the fees, not among them, so it has to be added to the total separately.
  const customerhandoffcharge = open.deliverymode === 'dispatch' ? DISPATCH_CHARGE : 0;
  // Only the discounted subtotal is taxed; fees and tip are not.
  const salestax = cents(taxRate * (subtotal - discount));
  // Subtotal 20, discount 5 and a rate of 0.1 give 1.50 tax. With a tip of 2, a bag fee of 0.10
  // and the dispatch charge of 4.99, the total is 23.59.
  const total = cents(subtotal - discount + salestax + open.tip + totalfees + customerhandoffcharge);
  return { subtotal, salestax, tip: open.tip, total, customerhandoffcharge, fees, totalfees, discount, discounts };
}

/** A reward whose items were removed keeps the amount from when it was applied. Only `refusalOf` rejects it. */
function discountsOf({ couponcode, reward, rewardValue = 0 }: OpenBasket, products: Line[], subtotal: number) {
  const all = [];
  if (couponcode) {
    const { description } = COUPONS[couponcode];
    all.push({ description, amount: couponAmount(couponcode, subtotal), type: 'Coupon' });
  }
  if (reward) {
    all.push({ description: reward.label, amount: rewardAmount(reward, products) ?? rewardValue, type: 'Reward' });
  }
  // Caps a discount at the subtotal: 8 off a subtotal of 5 counts as 5. Capping each one is
  // enough, because `setCoupon` and `applyReward` never leave both in a basket.
  return all.map((discount) => ({ ...discount, amount: cents(Math.min(discount.amount, subtotal)) }));
}

function fieldsOf(open: OpenBasket, store: Store): Basket['customfields'] {
  // Outside `curbside` mode those fields are hidden, but their values stay in `customvalues` and
  // show again when the mode returns.
  return store.customfields
    .filter((field) => field.qualificationcriteria !== CURBSIDE_ONLY || open.deliverymode === 'curbside')
    .map(({ id, label, required, validationregex, qualificationcriteria }) => ({
      id,
      label,
      value: open.customvalues[id] ?? null,
      isrequired: required,
      scope: qualificationcriteria ?? '',
      validationregex,
    }));
}

/** The time that the guest chose, or now. */
export const wantedTime = (open: OpenBasket, store: Store) =>
  open.timewanted ? fromWallClock(open.timewanted, store.utcoffset) : clock.now();
