/*
 * Creates members and manages the token pairs that keep them signed in. A pair is two entries in
 * state.tokens, access and refresh, that name each other as partner, so either one leads to the
 * other when the pair is refreshed or ended. The functions change the passed state in place.
 */
import { randomUUID } from 'node:crypto';

import { clock, DAY, MINUTE } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { Member, State } from '../ground/state';
import { WELCOME_OFFER } from '../menu/offers.data';
import { giveOffer } from './offers';

const TOKEN_LASTS = 3 * MINUTE;
const REFRESH_LASTS = 30 * DAY;
/** Other tabs may still use the old pair of tokens. */
const OLD_PAIR_LASTS = MINUTE / 2;

/**
 * The number is one above the highest in use: with "m-2" and "m-7" the next is 8, which gives
 * "m-8" and the QR code "M-0008". The 0 covers an empty map. The email must arrive trimmed and in
 * lower case, because memberByEmail compares it with input brought into that form.
 */
export function createMember(state: State, details: { email: string; password: string; confirmed: boolean }): Member {
  // Not the map's size, because members can be deleted.
  const number = 1 + Math.max(0, ...[...state.members.keys()].map((id) => Number(id.slice(2))));
  const member: Member = {
    id: `m-${number}`,
    ...details,
    profile: {
      firstName: '',
      lastName: '',
      email: details.email,
      phone: null,
      zipCode: null,
      birthday: null,
      anniversary: null,
      termsAcceptDate: null,
      emailOptIn: true,
      smsOptIn: false,
      marketingSms: false,
      pushOptIn: false,
      loyaltyId: `l-${number}`,
      qrCode: `M-${String(number).padStart(4, '0')}`,
      referralCode: `LEAF${number}`,
      referralPath: '',
      favouriteLocationIds: '',
    },
    accounts: [],
    addresses: [],
    faves: [],
    favelocations: [],
    savedproducts: [],
    points: 0,
    lifetimePoints: 0,
    events: [],
    offers: [],
    tillCodes: [],
    receipts: [],
    wrongTries: 0,
    lockedUntil: 0,
    waitingBasket: null,
  };
  state.members.set(member.id, member);
  return member;
}

/** Creates a member with the welcome offer. */
export function welcomeMember(state: State, details: { email: string; password: string; confirmed: boolean }) {
  const member = createMember(state, details);
  giveOffer(member, WELCOME_OFFER);
  return member;
}

export const memberByEmail = (state: State, email: unknown) =>
  [...state.members.values()].find((member) => member.email === String(email).trim().toLowerCase());

interface AuthToken {
  token: string;
  expiresAt: number;
  refreshToken: string;
}

/**
 * Stores each token under its own text, the access token for three minutes and the refresh token
 * for 30 days.
 */
export function newPair(state: State, memberId: string): AuthToken {
  const now = clock.now().getTime();
  const text = (kind: string) => `${kind}${randomUUID().replaceAll('-', '')}`;
  const [token, refreshToken] = [text('tk'), text('rf')];
  const expiresAt = now + TOKEN_LASTS;
  state.tokens.set(token, { memberId, kind: 'access', expiresAt, partner: refreshToken });
  state.tokens.set(refreshToken, { memberId, kind: 'refresh', expiresAt: now + REFRESH_LASTS, partner: token });
  return { token, expiresAt, refreshToken };
}

/** Returns a new pair of tokens for a refresh token. The old pair expires within half a minute. */
export function refreshPair(state: State, refreshToken = ''): AuthToken {
  const now = clock.now().getTime();
  const old = state.tokens.get(refreshToken);
  // An access token is refused here, and a member deleted since sign-in is treated like an expired
  // token.
  if (old?.kind !== 'refresh' || old.expiresAt <= now || !state.members.has(old.memberId)) throw Refusal.unauthorized();
  for (const token of [old, state.tokens.get(old.partner)]) {
    // The minimum can only shorten a life: a refresh token with 20 days left drops to 30 seconds,
    // while an access token with 10 seconds left keeps them.
    if (token) token.expiresAt = Math.min(token.expiresAt, now + OLD_PAIR_LASTS);
  }
  return newPair(state, old.memberId);
}

export function endTokens(state: State, token: string) {
  // Read before the deletion, since the link to the partner is stored in the entry. Either token
  // of the pair works, and an unknown one changes nothing.
  const partner = state.tokens.get(token)?.partner;
  state.tokens.delete(token);
  if (partner) state.tokens.delete(partner);
}

/** Returns the profile with the caller's tokens, or with a new pair. */
export function profileAnswer(state: State, member: Member, tokenInUse?: string) {
  const inUse = state.tokens.get(tokenInUse ?? '');
  // The token in use must be the access token, because its partner is returned as the refresh
  // token. Without a known token, each call stores another pair.
  const authToken = inUse
    ? { token: tokenInUse, expiresAt: inUse.expiresAt, refreshToken: inUse.partner }
    : newPair(state, member.id);
  return {
    userId: member.id.replace('m', 'u'),
    authToken,
    profiles: { olo: { userId: member.id }, punchh: member.profile },
  };
}

/** Assigns a guest's basket to the member. */
export function assignBasket(state: State, member: Member, basketId: unknown) {
  // A given id wins over the basket that waits on the member.
  const basket = state.baskets.get(String(basketId ?? member.waitingBasket));
  // Submitted baskets and those that already have a member stay as they are.
  if (basket && !basket.submitted && !basket.memberId) basket.memberId = member.id;
  // Cleared even if no basket was assigned, so a later call without an id does not pick it up
  // again.
  member.waitingBasket = null;
}
