import { clock, MINUTE } from '../ground/clock';
import { Refusal } from '../ground/errors';
import { sum } from '../ground/money';
import type { Redemption } from '../ground/records';
import { nextId, type Member, type State, type TillCode } from '../ground/state';
import { REWARDS, type OfferRow, type RewardRow } from '../menu/offers.data';
import { isUsable, offerRow, pictureOf } from './offers';

const CODE_LASTS = 2 * MINUTE;
/** Points of an unused code are refunded this long after it expires. */
const REFUND_AFTER = 2 * MINUTE;

const endOf = ({ redemption }: TillCode) => Date.parse(redemption.expiring_at);

/** Returns the codes that are still valid. */
export function activeCodes(member: Member): TillCode[] {
  const now = clock.now().getTime();
  return member.tillCodes.filter((code) => code.startsWhenSeen || endOf(code) > now);
}

/** Refunds the points of codes that expired unused. */
export function settleCodes(state: State) {
  const now = clock.now().getTime();
  const isOver = (code: TillCode) => !code.startsWhenSeen && endOf(code) + REFUND_AFTER <= now;
  for (const member of state.members.values()) {
    member.points += sum(member.tillCodes.filter(isOver).map(({ price }) => price));
    member.tillCodes = member.tillCodes.filter((code) => !isOver(code));
  }
}

/** Starts the time of sample codes when their member first loads them. */
export function startCodesOnFirstRequest(member: Member) {
  for (const code of member.tillCodes.filter(({ startsWhenSeen }) => startsWhenSeen)) {
    Object.assign(code.redemption, runFrom(clock.now().getTime()));
    code.startsWhenSeen = false;
  }
}

const runFrom = (now: number) => ({
  created_at: new Date(now).toISOString(),
  expiring_at: new Date(now + CODE_LASTS).toISOString(),
});

/** Creates a code for a reward or offer. If it replaces a code that isn't refunded yet, it costs no further points. */
export function issueCode(
  state: State,
  member: Member,
  wanted: { redeemable_id?: number; reward_id?: number },
): Redemption {
  const offer = member.offers.find((held) => held.id === Number(wanted.reward_id) && isUsable(held));
  const reward = REWARDS.find(({ id, isUnavailable }) => id === Number(wanted.redeemable_id) && !isUnavailable);
  const row = offer ? offerRow(offer.id) : reward;
  if (!row) throw Refusal.loyalty({ base: ['This reward is temporarily unavailable.'] });

  const redeemableId = offer ? offer.id + 100 : row.id;
  const older = member.tillCodes.find(({ redemption }) => redemption.redeemable_id === redeemableId);
  const price = older?.price ?? (offer ? 0 : reward!.price);
  if (!older && price > member.points) throw Refusal.loyalty({ base: ['You need more Zivar for this reward.'] });
  if (!older) member.points -= price;
  const code = newCode(state, row, price);
  member.tillCodes = [...member.tillCodes.filter((other) => other !== older), code];
  return code.redemption;
}

export function newCode(state: State, row: OfferRow | RewardRow, price = 0): TillCode {
  const isOffer = !('price' in row);
  const redemption: Redemption = {
    redemption_tracking_code: `R-${48_000 + nextId(state)}`,
    redeemable_id: isOffer ? row.id + 100 : row.id,
    redeemable_name: row.name,
    redeemable_description: row.text,
    ...runFrom(clock.now().getTime()),
    redemption_image_url: pictureOf(row),
    redeemed_value: price || null,
  };
  return { redemption, price, offerId: isOffer ? row.id : null, startsWhenSeen: false };
}

/** Removes a code that was used at the till, and one use of its offer. */
export function redeemAtTill(state: State, trackingCode: string) {
  for (const member of state.members.values()) {
    const code = activeCodes(member).find(({ redemption }) => redemption.redemption_tracking_code === trackingCode);
    if (!code) continue;
    member.tillCodes = member.tillCodes.filter((other) => other !== code);
    const offer = member.offers.find(({ id }) => id === code.offerId);
    if (offer) offer.left--;
    return { member, ...code };
  }
  return undefined;
}
