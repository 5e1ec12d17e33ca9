/*
 * Reads the offer and reward tables and turns them into the shapes that baskets, the list of
 * redeemable rewards and the app's metadata use. A member holds just an offer's id, the uses left
 * and an end time, so texts and pictures are looked up in the table whenever they are needed.
 * Giving an offer adds such an entry, and the list for baskets drops entries that are used up,
 * expired or meant for the till.
 */
import { clock, DAY } from '../ground/clock';
import type { BasketReward, Redeemable } from '../ground/records';
import type { MemberOffer, Member } from '../ground/state';
import { PICTURES } from '../menu/menu-records';
import { OFFERS, REWARDS, TILL_OFFER, type OfferRow, type RewardRow } from '../menu/offers.data';

/**
 * The `!` hides a failed search: for an id that isn't in the table, this returns undefined, and
 * callers that read a field of it throw.
 */
export const offerRow = (id: number) => OFFERS.find((row) => row.id === id)!;
export const pictureOf = ({ picture }: { picture: string }) => `${PICTURES}${picture}.webp`;

/** Metadata of a reward for the app's bag. */
interface RewardMeta {
  key: string;
  keyword: string;
  type?: 'purchased';
  applicable_products?: { any: number[] };
}

export const metaOfOffer = ({ key, keyword }: OfferRow) => (key && keyword ? { key, keyword } : undefined);
const metaOfReward = ({ keyword, products }: RewardRow): RewardMeta => ({
  key: 'reward',
  keyword,
  ...(products && { type: 'purchased', applicable_products: { any: products } }),
});

export function giveOffer(member: Member, id: number) {
  const { endsIn, quantity = 1 } = offerRow(id);
  // With `endsIn` of 2, the offer ends 48 hours from now. Without `endsIn`, null means that it has
  // no end.
  const endsAt = endsIn ? clock.now().getTime() + endsIn * DAY : null;
  member.offers.push({ id, left: quantity, endsAt });
}

export const isUsable = ({ left, endsAt }: MemberOffer) =>
  left > 0 && (endsAt === null || endsAt > clock.now().getTime());
/** Whether an offer is only for the till, and shown with the balance. */
export const isForTillOnly = ({ id }: MemberOffer) => id === TILL_OFFER;

/** Returns offers, and rewards that the member can afford, in the format of baskets. */
export function basketRewardsOf(member: Member): BasketReward[] {
  const offers = member.offers
    .filter((held) => isUsable(held) && !isForTillOnly(held))
    .map(({ id, left, endsAt }): BasketReward => {
      const row = offerRow(id);
      // In baskets, each offer has an expiry date. Only rewards for points have none.
      const end = new Date(endsAt ?? clock.now().getTime() + 90 * DAY);
      // The order matters: `basketReward` sets an empty fineprint and no expiry date, and the
      // fields after it replace both.
      return {
        ...basketReward(row, `offer-${id}`),
        fineprint: row.terms,
        expirationdate: end.toISOString(),
        ...(row.quantity && { quantityavailable: left }),
      };
    });
  const rewards = REWARDS.filter(({ price }) => price <= member.points);
  // The prefix keeps references apart: offer 7 becomes `offer-7`, while reward 7 becomes `7`.
  return [...offers, ...rewards.map((row) => basketReward(row, String(row.id)))];
}

const basketReward = (row: OfferRow | RewardRow, reference: string): BasketReward => ({
  rewardid: 9000 + row.id,
  membershipid: 1,
  reference,
  externalreference: String(row.id),
  label: row.name,
  description: row.text,
  fineprint: '',
  imageurl: pictureOf(row),
  expirationdate: null,
  applied: false,
});

export const redeemables = (): Redeemable[] =>
  REWARDS.map((row) => ({
    redeemable_id: row.id,
    name: row.name,
    description: `${row.text}|One reward per order.`,
    redeemable_image_url: pictureOf(row),
    points_required_to_redeem: row.price,
    meta_data: JSON.stringify(metaOfReward(row)),
  }));
