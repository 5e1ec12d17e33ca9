import { clock, DAY, fromWallClock, wallClock, WEEKDAYS, weekdayOf } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { BasketReward, Metadata, Store } from '../ground/records';
import type { OpenBasket, State } from '../ground/state';
import { menuOf, productById } from '../menu/menu';
import { MODE_CALENDARS, storeById } from '../stores/stores';
import { itemCount, rewardsFor, storeOf, sumsOf, wantedTime } from './baskets';
import { rewardAmount } from './discounts';
import { faultsOf, isOffSale, lineOf } from './lines';

/** Whether a restaurant is open for a hand-off mode at a local time such as "20261221 17:30". */
export function isOpen(store: Store, mode: string, at: string) {
  const date = at.slice(0, 8);
  const { calendar } = storeById(store.id, { from: dayBefore(date), to: date })!.calendars;
  const hours = calendar.find(({ type }) => type === MODE_CALENDARS[mode]) ?? calendar[0];
  return hours.ranges.some(({ start, end }) => start <= at && at < end);
}

export const isOpenNow = (store: Store, mode: string) => isOpen(store, mode, wallClock(clock.now(), store.utcoffset));

const dayBefore = (date: string) => wallClock(new Date(fromWallClock(date, 0).getTime() - DAY), 0).slice(0, 8);

/** Returns why a basket can't be ordered, or `null`. `rewards` are those that the member can still use. */
type Check = (open: OpenBasket, store: Store, rewards: BasketReward[]) => Refusal | null;

/** All checks before payment. The first refusal is reported. */
const CHECKS: Check[] = [
  (_open, store) => (takesOrders(store) ? null : Refusal.ordering(218)),
  (open, store) => (open.timemode === 'advance' || isOpenNow(store, open.deliverymode) ? null : Refusal.ordering(218)),
  (open, store) => (open.timewanted ? timeProblem(open, store, open.timewanted) : null),
  ({ lines }) => {
    const names = namesOf(lines.filter(isOffSale));
    if (names.length > 1) return Refusal.ordering(213);
    return names.length ? Refusal.ordering(211, `${names[0]} is sold out.`) : null;
  },
  (open, store) => saleTimeProblem(open, store, wallClock(wantedTime(open, store), store.utcoffset)),
  ({ lines, deliverymode }) => {
    const isRefused = ({ productid }: { productid: number }) =>
      productById(productid)?.unavailablehandoffmodes.includes(deliverymode);
    return lines.some(isRefused) ? Refusal.ordering(213) : null;
  },
  (open, store) => {
    if (open.deliverymode !== 'delivery') return null;
    const { subtotal } = sumsOf(open, store, open.lines.map(lineOf));
    if (subtotal >= store.minimumdeliveryorder) return null;
    // The app recognises this message by its first words.
    return Refusal.ordering(200, 'Only orders above $10.00 can be delivered.');
  },
  // The reward's items may have been removed, or the member may have used the offer or the points elsewhere.
  ({ reward, lines }, _store, rewards) => {
    if (!reward) return null;
    const isGood =
      rewardAmount(reward, lines.map(lineOf)) !== null &&
      rewards.some(({ reference }) => reference === reward.reference);
    return isGood ? null : Refusal.ordering(216, 'The applied reward is not valid for this basket.');
  },
  (open) => {
    const line = open.lines.find((candidate) => {
      const { refused, untilOtherTime } = faultsOf(candidate);
      return refused && !(untilOtherTime && candidate.addedFor !== timeKey(open));
    });
    const { refused } = line ? faultsOf(line) : {};
    return refused ? Refusal.ordering(refused.num, refused.message) : null;
  },
  (open) => (itemCount(open) ? null : Refusal.ordering(202, 'Your bag is empty.')),
];

/** Returns why this basket can't be ordered now, or `null`. */
export function refusalOf(state: State, open: OpenBasket): Refusal | null {
  const store = storeOf(open);
  const rewards = rewardsFor(state, open);
  for (const check of CHECKS) {
    const refusal = check(open, store, rewards);
    if (refusal) return refusal;
  }
  return null;
}

export const timeKey = ({ timemode, timewanted }: OpenBasket) => `${timemode} ${timewanted ?? ''}`;

export const takesOrders = (store: Store) =>
  store.isavailable && store.supportsonlineordering && !store.availabilitymessage && !store.gorvel.redirect;

/** Returns why the restaurant doesn't accept this local time, or `null`. `saleTimeProblem` checks the menu's times. */
export function timeProblem(open: OpenBasket, store: Store, wanted: string) {
  const now = clock.now();
  const last = wallClock(new Date(now.getTime() + store.advanceorderdays * DAY), store.utcoffset).slice(0, 8);
  const possible =
    store.supportedtimemodes.includes('advance') &&
    wanted >= wallClock(now, store.utcoffset) &&
    wanted.slice(0, 8) <= last &&
    isOpen(store, open.deliverymode, wanted);
  if (!possible) return Refusal.ordering(206);
  const late = open.lines.find((line) => wanted.slice(9) > (faultsOf(line).soldUntil ?? '24:00'));
  const name = late && productById(late.productid)?.name;
  return name ? Refusal.ordering(212, `${name} is not available at that time. Please choose another.`) : null;
}

/** Returns a refusal if products aren't sold at that time, otherwise `null`. */
export function saleTimeProblem({ lines }: OpenBasket, store: Store, at: string) {
  const names = namesOf(lines.filter(({ productid }) => !isSoldAt(productid, store, at)));
  const message = `${names.join(', ')} ${names.length > 1 ? 'are' : 'is'} not sold at that time. Choose another time.`;
  return names.length ? Refusal.ordering(212, message) : null;
}

const namesOf = (lines: { productid: number }[]) => [
  ...new Set(lines.map(({ productid }) => productById(productid)?.name ?? '')),
];

interface AvailabilityRule {
  day?: string;
  startTime?: string;
  endTime?: string;
  /** `extref` of the restaurants where the rule applies; all restaurants if empty */
  storeIds?: string | string[];
}

/** Whether the product's rules allow this time. A product without rules has those of its category. */
export function isSoldAt(productid: number, store: Store, at: string) {
  const product = productById(productid);
  const category = menuOf(store.id)?.categories.find(({ id }) => id === product?.category_id);
  const entriesOf = (metadata: Metadata[] = []) => metadata.filter(({ key }) => key.includes('availability'));
  const own = entriesOf(product?.metadata);
  const rules = (own.length ? own : entriesOf(category?.metadata)).flatMap(
    ({ value }) => JSON.parse(value) as AvailabilityRule | AvailabilityRule[],
  );
  return !rules.length || rules.some((rule) => fits(rule, store, at));
}

const NAMED_DAYS: Record<string, string[]> = {
  everyday: WEEKDAYS,
  weekdays: WEEKDAYS.slice(1, 6),
  weekends: ['Sun', 'Sat'],
};

function fits({ day = 'everyday', startTime, endTime, storeIds = [] }: AvailabilityRule, store: Store, at: string) {
  const clockTime = (text: string | undefined, otherwise: string) =>
    /^\d/.test(text ?? '') ? text!.padStart(5, '0') : otherwise;
  return (
    (NAMED_DAYS[day] ?? day.split(/,\s*/)).includes(weekdayOf(at)) &&
    at.slice(9) >= clockTime(startTime, '00:00') &&
    at.slice(9) <= clockTime(endTime, '24:00') &&
    (!storeIds.length || storeIds.includes(store.extref))
  );
}
