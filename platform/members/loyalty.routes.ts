/*
 * Connects HTTP requests to the members' loyalty data: balances, offers, receipts, promotion codes
 * and a simulated till. Handlers find the member, then leave the work to the loyalty, offer and
 * till-code modules or to the claim functions here. Failures are thrown as a Refusal instead of
 * being returned. Points enter through addPoints, which also writes the history entry, so a
 * handler needs no second step. Claimed receipts are stored on the members, which is why claiming
 * one reads the whole member list.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';

import { Refusal } from '../ground/errors';
import type { Member, Platform } from '../ground/state';
import { requireMember } from '../http/caller';
import { CODE_OFFER } from '../menu/offers.data';
import { storeById } from '../stores/stores';
import { addPoints, balanceOf, earnedEvent, eventOf, offersOf, pointsFor, usedEvent } from './loyalty';
import { giveOffer, offerRow, redeemables } from './offers';
import { issueCode, startCodesOnFirstRequest, redeemAtTill } from './till-codes';

const MOBILE = '/punchh/api2/mobile';
/** The restaurant of the till, and of receipts without a known one. */
const DEFAULT_STORE = 101;

interface Receipt {
  bar_code?: string;
  location_id?: string | null;
}

export function loyaltyRoutes(app: FastifyInstance, platform: Platform) {
  /** Returns the member. The first call starts the time of their sample codes. */
  const memberWithCodes = (request: FastifyRequest) => {
    const member = requireMember(platform.state, request);
    startCodesOnFirstRequest(member);
    return member;
  };

  app.get(`${MOBILE}/users/balance`, async (request) => balanceOf(memberWithCodes(request)));
  app.get(`${MOBILE}/users/account_history`, async (request) => requireMember(platform.state, request).events);
  app.get(`${MOBILE}/offers`, async (request) => ({ rewards: offersOf(memberWithCodes(request)) }));
  app.get('/punchh/rewards', async () => redeemables());
  app.post<{ Body: { redeemable_id?: number; reward_id?: number } }>('/punchh/reward', async (request) =>
    issueCode(platform.state, requireMember(platform.state, request), request.body),
  );
  app.post<{ Body: Receipt }>(`${MOBILE}/checkins/barcode`, async (request) => {
    // All members are passed on, because a receipt claimed by one must be refused to the others as
    // well.
    const members = [...platform.state.members.values()];
    return { points_earned: claimReceipt(members, requireMember(platform.state, request), request.body) };
  });
  app.post<{ Body: { code?: string } }>(`${MOBILE}/coupons`, async (request) =>
    claimCode(requireMember(platform.state, request), request.body.code ?? ''),
  );
  unusedRoutes(app);
}

/** The last three digits of a receipt are its points, but 000 and 999 are refused. */
function claimReceipt(members: Member[], member: Member, { bar_code = '', location_id }: Receipt) {
  // "1234567890130" is worth 130 points. The result may be NaN here; the pattern below refuses
  // such input before the number is used.
  const points = Number(bar_code.slice(-3));
  if (!/^\d{13}$/.test(bar_code)) throw Refusal.loyalty({ base: ['This is not the number of a receipt.'] });
  if (points === 0) throw Refusal.loyalty({ base: ['This receipt is older than 72 hours.'] });
  if (points === 999) {
    throw Refusal.loyalty({ base: ['This receipt cannot be read.', 'Ask at the counter.'], code: ['unreadable'] });
  }
  if (members.some(({ receipts }) => receipts.includes(bar_code))) {
    throw Refusal.loyalty({ base: ['This receipt was already used.'] });
  }
  // This entry is what makes the check above refuse the next claim of the same receipt.
  member.receipts.push(bar_code);
  addPoints(member, points, earnedEvent(points, storeName(location_id)));
  return points;
}

/**
 * Keys must be in capitals, because claimCode converts the input before the lookup. An action
 * returns the body of the answer or throws.
 */
const CODES: Record<string, (member: Member) => unknown> = {
  FRIES: (member) => {
    // Looks for the offer itself, not for uses left. useReward lowers the count without removing
    // the entry, so an offer used up in an order still blocks the code.
    if (member.offers.some(({ id }) => id === CODE_OFFER)) {
      throw Refusal.loyalty({ code: 'You have used this code already.' });
    }
    giveOffer(member, CODE_OFFER);
    return { code: [`${offerRow(CODE_OFFER).name} is now in your wallet.`], points_earned: 0 };
  },
  PLUS50: (member) => {
    const points = 50;
    const description = 'Bonus for a promotion code';
    addPoints(member, points, eventOf({ type: 'Bonus', title: 'Bonus Points', points, description }));
    return { points_earned: points };
  },
  USED: () => {
    throw Refusal.loyalty({ code: 'This code was already used.' });
  },
  TWICE: () => {
    // Sends its messages as a list, while USED sends one plain string.
    throw Refusal.loyalty({ code: ['This code was already used.', 'Each code works once.'] });
  },
};

function claimCode(member: Member, code: string) {
  // "fries" and "FRIES" find the same action. An unknown code gives false and ends in the 422
  // refusal.
  const action = Object.hasOwn(CODES, code.toUpperCase()) && CODES[code.toUpperCase()];
  if (!action) throw Refusal.identity({}, 422);
  return action(member);
}

/**
 * A missing, unreadable or unknown id falls back to store 101, which must therefore exist among
 * the stores.
 */
const storeName = (storeId: unknown) => (storeById(Number(storeId)) ?? storeById(DEFAULT_STORE)!).name;

/** Simulates the till: it accepts the code of a reward or offer, or a member's code with the amount spent. */
export function tillRoutes(app: FastifyInstance, platform: Platform) {
  app.get<{ Querystring: { code?: string; spent?: string } }>('/demo/till', async ({ query }) => {
    const { code = '', spent } = query;
    // Reward and offer codes are tried first, and the amount spent is ignored when one matches.
    // This handler then adds only the history entry, with the price that redeemAtTill reports.
    const taken = redeemAtTill(platform.state, code);
    if (taken) {
      taken.member.events.unshift(usedEvent(taken.redemption.redeemable_name, taken.price, storeName(DEFAULT_STORE)));
      return { taken: taken.redemption.redeemable_name };
    }
    // Testing the code first keeps a request without one from matching a member.
    const member = [...platform.state.members.values()].find(({ profile }) => code && profile['qrCode'] === code);
    const points = pointsFor(Number(spent));
    // Written as a negation so that NaN is refused too: without a readable amount pointsFor gives
    // NaN, and a test for NaN <= 0 would let it through.
    if (!member || !(points > 0)) throw Refusal.loyalty({ base: ['The till does not know this code.'] });
    addPoints(member, points, earnedEvent(points, storeName(DEFAULT_STORE)));
    return { points_earned: points };
  });
}

/** The app's API client has these requests, but no screen sends them. */
function unusedRoutes(app: FastifyInstance) {
  // The fixed answers differ in shape: the lists get an empty array, challenges an object around
  // an empty list, and the rest an empty object. None of these routes asks for a member.
  const nothing = async () => ({});
  const lists = ['checkins', 'conversions', 'loyalty_transfers/currency', 'messages', 'notifications'];
  for (const path of lists) app.get(`${MOBILE}/${path}`, async () => []);
  app.get(`${MOBILE}/challenges`, async () => ({ challenges: [] }));
  for (const path of [
    `${MOBILE}/challenges/:id`,
    `${MOBILE}/estimate_points`,
    '/punchh/profile_field_questions',
    '/punchhv2/membership_level',
    '/punchhv2/gift_cards',
  ]) {
    app.get(path, nothing);
  }
  const changes = ['message_readerships', 'redemptions/banked_currency', 'redemptions/visits', 'user_relations'];
  for (const path of changes) app.post(`${MOBILE}/${path}`, nothing);
  app.put(`${MOBILE}/offers/mark_read`, nothing);
  app.put(`${MOBILE}/user_relations/:id`, nothing);
  app.delete(`${MOBILE}/user_relations/:id`, nothing);
}
