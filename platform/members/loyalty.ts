/*
 * Keeps a member's points, history and offers in step, and shapes them for the app. An order
 * passes through in stages: placing it charges the reward and adds a pending entry, then
 * completing it replaces that entry with earned points, or canceling it removes its entries and
 * gives the reward back. The orderId ties those entries to the order. New entries go to the front
 * of the history. Orders without a known member change nothing.
 */
import { clock, DAY } from '../ground/clock';
import type { BasketReward, LoyaltyEvent, Offer } from '../ground/records';
import type { MemberOffer, Member, PlacedOrder, State } from '../ground/state';
import { REWARDS } from '../menu/offers.data';
import { isUsable, isForTillOnly, metaOfOffer, offerRow, pictureOf } from './offers';
import { activeCodes } from './till-codes';

const POINTS_A_DOLLAR = 10;
const POINTS_LAST = 365 * DAY;

export function offersOf(member: Member): Offer[] {
  // Till-only offers are left out here and appear under rewards in balanceOf, so a usable offer is
  // in just one of the two lists.
  return member.offers.filter((held) => isUsable(held) && !isForTillOnly(held)).map((held) => offerOf(member, held));
}

export function balanceOf(member: Member) {
  // Codes without an offerId are listed on their own; the code of an offer travels inside that
  // offer, through offerOf.
  const codes = activeCodes(member);
  return {
    account_balance: { redeemable_points: member.points, lifetime_points: member.lifetimePoints },
    active_redemptions: codes.filter(({ offerId }) => offerId === null).map(({ redemption }) => redemption),
    rewards: member.offers.filter((held) => isUsable(held) && isForTillOnly(held)).map((held) => offerOf(member, held)),
  };
}

function offerOf(member: Member, { id, endsAt }: MemberOffer): Offer {
  const row = offerRow(id);
  const meta = metaOfOffer(row);
  const code = activeCodes(member).find(({ offerId }) => offerId === id)?.redemption;
  // For an offer without an end this stays undefined, and the spread below then adds no expiry
  // fields at all.
  const end = endsAt === null ? undefined : new Date(endsAt).toISOString();
  return {
    reward_id: id,
    redeemable_id: id + 100,
    name: row.name,
    description: `${row.text}|${row.terms}`,
    reward_image_url: pictureOf(row),
    ...(end && { expiring_at: end, expiring_at_tz: end }),
    ...(meta && { meta_data: JSON.stringify(meta) }),
    ...(code && { redemption_tracking_code: code.redemption_tracking_code, redemption_details: code }),
  };
}

interface EventFacts {
  type: 'Checkin' | 'Bonus' | 'Pending' | 'Redemption' | 'ExpiryEvent';
  title: string;
  /** Points without a sign, because `type` says whether the member gets or loses them. */
  points: number;
  description: string;
  daysAgo?: number;
}

export function eventOf({ type, title, points, description, daysAgo = 0 }: EventFacts): LoyaltyEvent {
  const date = clock.now().getTime() - daysAgo * DAY;
  // Pending counts as a gain too, though its points are not in the balance yet. 130 points show as
  // "+130 Zivar" when gained and "(130)" when used or expired. Only gains get an expiry, 365 days
  // after their date.
  const isGain = type !== 'Redemption' && type !== 'ExpiryEvent';
  return {
    event_title: title,
    event_type: type,
    event_value: isGain ? `+${points} Zivar` : `(${points})`,
    description,
    date: new Date(date).toISOString(),
    event_expiry: isGain ? new Date(date + POINTS_LAST).toISOString() : null,
    expired: type === 'ExpiryEvent',
  };
}

/**
 * The dollars are worked back from the points, so the cents may differ from the amount paid:
 * $12.34 earns 123 points and reads "$12.30".
 */
export const earnedEvent = (points: number, storeName: string, daysAgo = 0) =>
  eventOf({
    type: 'Checkin',
    title: 'Points Earned',
    points,
    description: `Earned ${points} Zivar for spending $${(points / POINTS_A_DOLLAR).toFixed(2)} at ${storeName}`,
    daysAgo,
  });

export const usedEvent = (name: string, price: number, storeName: string, daysAgo = 0) =>
  eventOf({
    type: 'Redemption',
    title: 'Rewards Redeemed',
    points: price,
    description: `${name} at ${storeName}`,
    daysAgo,
  });

export function addPoints(member: Member, points: number, event: LoyaltyEvent) {
  member.points += points;
  // Counts everything earned, so useReward leaves it alone when points are spent.
  member.lifetimePoints += points;
  member.events.unshift(event);
}

/**
 * Rounds to whole cents first, then drops part points: $12.34 is 1234 cents and gives 123. Without
 * the rounding, 19.9 * 100 falls just below 1990 and would give 198 points instead of 199.
 */
export const pointsFor = (dollars: number) => Math.floor(Math.round(dollars * 100) / (100 / POINTS_A_DOLLAR));

export function recordPlacedOrder(state: State, placed: PlacedOrder) {
  const member = state.members.get(placed.memberId ?? '');
  if (!member) return;
  const { id: orderId, subtotal, discount, vendorname } = placed.order;
  if (placed.reward) {
    // The reward is charged when the order is placed, not when it is completed.
    const price = useReward(member, placed.reward, 1);
    member.events.unshift({ ...usedEvent(placed.reward.label, price, vendorname), orderId });
  }
  const pending = eventOf({
    type: 'Pending',
    title: 'Pending Points',
    points: pointsFor(subtotal - discount),
    description: `Waiting for your order at ${vendorname}`,
  });
  // The pending points are only announced here; the balance changes in creditCompletedOrder.
  member.events.unshift({ ...pending, orderId });
}

export function creditCompletedOrder(state: State, placed: PlacedOrder) {
  const member = state.members.get(placed.memberId ?? '');
  if (!member) return;
  const { id, subtotal, discount, vendorname } = placed.order;
  // Removes only the pending entry; the order's redemption stays in the history. Call this once
  // per order, because each call adds the points.
  member.events = member.events.filter(({ orderId, event_type }) => orderId !== id || event_type !== 'Pending');
  const points = pointsFor(subtotal - discount);
  addPoints(member, points, earnedEvent(points, vendorname));
}

export function refundCanceledOrder(state: State, placed: PlacedOrder) {
  const member = state.members.get(placed.memberId ?? '');
  if (!member) return;
  // Takes out both the pending and the redemption entry, whatever their type.
  member.events = member.events.filter(({ orderId }) => orderId !== placed.order.id);
  if (placed.reward) useReward(member, placed.reward, -1);
}

/** Charges a reward's points or uses an offer. With `times` -1, reverses that. Returns the price in points. */
function useReward(member: Member, { externalreference }: BasketReward, times: 1 | -1) {
  const id = Number(externalreference);
  // An id outside REWARDS, such as that of an offer, costs 0 points. A price of 500 with times -1
  // subtracts -500 and so gives the 500 back; the uses left on an offer move the same way.
  const price = REWARDS.find((row) => row.id === id)?.price ?? 0;
  member.points -= price * times;
  const offer = member.offers.find((held) => held.id === id);
  if (offer) offer.left -= times;
  return price;
}
