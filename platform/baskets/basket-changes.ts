/*
 * Applies one change at a time to an open basket, in place. Each setter finishes its checks and
 * throws a `Refusal` before it writes, so a refused request leaves the basket as it was. Sums are
 * not updated here, because they are computed when a basket is sent; only a reward's amount is
 * stored. A coupon and a reward exclude each other, and both of their setters check for the other.
 */
import { Refusal } from '../ground/errors';
import { cents } from '../ground/money';
import type { Address, BasketReward } from '../ground/records';
import type { OpenBasket } from '../ground/state';
import { findPlaces, milesBetween } from '../stores/places';
import { kitchenDataOf } from '../stores/stores';
import { isDelivery, storeOf } from './baskets';
import { isOpenNow, saleTimeProblem, timeProblem } from './checks';
import { COUPONS, rewardAmount } from './discounts';
import { lineOf } from './lines';

const DELIVERY_MILES = 10;
const NO_DELIVERY = 'No delivery services are available to handle this order at this time.';

export function setMode(basket: OpenBasket, mode: string) {
  if (!kitchenDataOf(basket.vendorid).modes.includes(mode)) {
    throw Refusal.ordering(202, 'This restaurant does not hand out food in that way.');
  }
  basket.deliverymode = mode;
  // Switching between `delivery` and `dispatch` keeps the address; any other mode drops it.
  if (!isDelivery(mode)) basket.deliveryaddress = null;
}

/**
 * A latitude of 0 stands for missing coordinates, which `setAddress` then takes from the place it
 * finds.
 */
const NO_ADDRESS: Address = {
  id: 0,
  building: null,
  streetaddress: null,
  city: null,
  state: null,
  zipcode: null,
  phonenumber: null,
  specialinstructions: null,
  isdefault: false,
  latitude: 0,
  longitude: 0,
};

export function setAddress(basket: OpenBasket, mode: 'delivery' | 'dispatch', body: Partial<Address>) {
  const address = { ...NO_ADDRESS, ...body };
  if (!address.streetaddress || !(address.zipcode || address.city)) {
    throw Refusal.ordering(202, 'This address is not complete.');
  }
  const [place] = findPlaces([address.streetaddress, address.city, address.zipcode].filter(Boolean).join(', '));
  // The app sends no state, and sometimes no coordinates.
  if (!address.latitude && place) Object.assign(address, { latitude: place.latitude, longitude: place.longitude });
  address.state ||= place?.city.state ?? null;
  // Exactly 10 miles is still accepted.
  if (/nowhere/i.test(address.streetaddress) || milesBetween(address, storeOf(basket)) > DELIVERY_MILES) {
    throw Refusal.ordering(202, NO_DELIVERY);
  }
  // Comes before the address is stored, because `setMode` can still refuse the mode.
  setMode(basket, mode);
  basket.deliveryaddress = address;
}

interface TimeBody {
  year?: number;
  month?: number;
  day?: number;
  hour?: number;
  minute?: number;
  ismanualfire?: boolean;
}

export function setTime(basket: OpenBasket, { year, month, day, hour, minute, ismanualfire }: TimeBody) {
  const store = storeOf(basket);
  if (ismanualfire) {
    if (!store.supportsmanualfire) throw Refusal.ordering(202, 'This restaurant starts cooking at once.');
    basket.timemode = 'manualfire';
    basket.timewanted = null;
    return;
  }
  const two = (value = 0) => String(value).padStart(2, '0');
  // Fixed widths matter, since `timeProblem` compares these texts as strings: 2026, 12, 21, 17 and
  // 5 give "20261221 17:05". A missing year puts "undefined" in front and fails the pattern below.
  const wanted = `${year}${two(month)}${two(day)} ${two(hour)}:${two(minute)}`;
  if (!/^\d{8} \d\d:\d\d$/.test(wanted)) throw Refusal.ordering(202, 'That is no time.');
  const refusal = timeProblem(basket, store, wanted) ?? saleTimeProblem(basket, store, wanted);
  if (refusal) throw refusal;
  basket.timemode = 'advance';
  basket.timewanted = wanted;
}

/**
 * Going back to `asap` needs a restaurant that is open now for the basket's mode.
 */
export function clearTime(basket: OpenBasket) {
  const store = storeOf(basket);
  if (!isOpenNow(store, basket.deliverymode)) throw Refusal.ordering(218);
  basket.timemode = 'asap';
  basket.timewanted = null;
}

export function setField(basket: OpenBasket, id: number, value: string | null) {
  // `id` can arrive from a request body as text, so it is converted before the comparison.
  if (!storeOf(basket).customfields.some((field) => field.id === Number(id))) {
    throw Refusal.ordering(202, 'There is no such field.');
  }
  if (value === null) delete basket.customvalues[id];
  else basket.customvalues[id] = value;
}

export function setTip(basket: OpenBasket, amount: number) {
  // The negated form also refuses `NaN`, which `amount < 0` would let through.
  if (!(amount >= 0)) throw Refusal.ordering(202, 'A tip cannot be below 0.');
  // 0 removes the tip of a moved basket, so accept 0 anywhere.
  if (amount && !storeOf(basket).supportstip) throw Refusal.ordering(202, 'This restaurant takes no tips.');
  basket.tip = cents(amount);
}

export function setCoupon(basket: OpenBasket, typed: string) {
  const code = typed.trim().toUpperCase();
  const coupon = Object.hasOwn(COUPONS, code) ? COUPONS[code] : undefined;
  if (!coupon || coupon.expired) throw Refusal.ordering(201);
  if (coupon.state && coupon.state !== storeOf(basket).state) throw Refusal.ordering(221);
  if (basket.reward) throw Refusal.ordering(201, 'A coupon and a reward do not go together.');
  basket.couponcode = code;
}

/** `references` repeats the same reward, once for each use. */
export function applyReward(basket: OpenBasket, rewards: BasketReward[], references: string[]) {
  const reward = rewards.find(({ reference }) => reference === references[0]);
  // Applying the same reward again is fine; a coupon or another reward blocks it.
  const other = basket.couponcode || (basket.reward && basket.reward.reference !== references[0]);
  if (!reward || other || references.some((reference) => reference !== references[0])) throw Refusal.ordering(216);
  const amount = rewardAmount(reward, basket.lines.map(lineOf));
  if (amount === null) throw Refusal.ordering(208);
  basket.reward = reward;
  // Kept for `discountsOf`, which falls back to it once the lines no longer earn the reward.
  basket.rewardValue = amount;
}
