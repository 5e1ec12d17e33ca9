import { randomBytes } from 'node:crypto';

import type { Account, Address, BasketReward, LoyaltyEvent, Order, Redemption } from './records';

/**
 * What the server remembers. A basket or an order is kept as the facts it was given; sums, times and states are worked
 * out when somebody asks (`baskets.ts`, `orders.ts`).
 */
export interface State {
  baskets: Map<string, OpenBasket>;
  orders: Map<string, PlacedOrder>;
  /** by `id` */
  members: Map<string, Member>;
  /** by the token's text; access and refresh tokens alike */
  tokens: Map<string, Token>;
  /** what the card fields took, by transaction id */
  cards: Map<string, { cardnumber: string; cvv: string; at: number }>;
  /** spent so far from gift cards, by card number */
  giftSpending: Map<string, number>;
  /** for the checkout frame, by access token */
  checkouts: Map<string, { memberId: string | null; expiresAt: number }>;
  /** from the sign-in pages; `email` null is somebody new */
  signInCodes: Map<string, { email: string | null; provider: string; basketId: string | null; expiresAt: number }>;
  failures: FailureRule[];
  prints: { printer: string; text: string }[];
  /** the last number given out by `nextId` */
  lastId: number;
}

export interface LineInput {
  /** the menu product's `id` */
  productid: number;
  quantity: number;
  specialinstructions?: string;
  recipient?: string;
  choices: { choiceid: number; quantity: number }[];
}

export interface BasketLine extends LineInput {
  id: number;
  /** the basket's time when the line came in: some products are refused only for that */
  addedFor?: string;
}

export interface OpenBasket {
  id: string;
  vendorid: number;
  memberId: string | null;
  timemode: 'asap' | 'advance' | 'manualfire';
  deliverymode: string;
  /** restaurant's wall clock, for "advance" */
  timewanted: string | null;
  lines: BasketLine[];
  tip: number;
  couponcode: string | null;
  reward: BasketReward | null;
  /** what the reward took off when it was applied */
  rewardValue?: number;
  deliveryaddress: Address | null;
  /** values of the custom fields, by field id */
  customvalues: Record<number, string>;
  /** milliseconds since 1970, as all times below */
  changedAt: number;
  submitted: boolean;
  /** how often somebody tried to submit it, the tries after its order included */
  submissions: number;
  /** the order that this basket replaces once it is submitted */
  replaces: string | null;
}

export interface PlacedOrder {
  /** as it was when placed; `orderNow` brings status, arrival and ready time up to date */
  order: Order;
  basketId: string;
  memberId: string | null;
  placedAt: number;
  releasedAt: number | null;
  arrivedAt: number | null;
  /** how often the guest was announced */
  arrivals: number;
  canceledAt: number | null;
  /** a sample order whose clock stands still until somebody asks for it */
  startsWhenSeen: boolean;
  /** points credited, or given back after a cancellation */
  settled: boolean;
  reward: BasketReward | null;
  /** what the guest gave for this order; an account is made of it on the confirmation page */
  contact: { firstname: string; lastname: string; emailaddress: string; contactnumber: string };
  /** taken from gift cards, by card number or account id; given back when the order is cancelled */
  giftCharges: [string, number][];
  /** part of the sample data, not made by a caller */
  sample: boolean;
}

interface Token {
  memberId: string;
  kind: 'access' | 'refresh';
  expiresAt: number;
  /** the other half of the pair */
  partner: string;
}

/** A member with everything that belongs to them. Whoever needs a further field adds it here. */
export interface Member {
  id: string;
  email: string;
  password: string;
  confirmed: boolean;
  /** `profiles.punchh` of the profile answer */
  profile: Record<string, unknown>;
  accounts: Account[];
  addresses: Address[];
  faves: { id: number; name: string; vendorid: number; lines: LineInput[] }[];
  favelocations: number[];
  savedproducts: { id: number; name: string; [further: string]: unknown }[];
  points: number;
  lifetimePoints: number;
  /** newest first; `orderId` ties an event to its order until that is settled */
  events: (LoyaltyEvent & { orderId?: string })[];
  offers: HeldOffer[];
  tillCodes: TillCode[];
  /** numbers of the receipts that were handed in */
  receipts: string[];
  /** wrong passwords and codes in a row */
  wrongTries: number;
  lockedUntil: number;
  /** becomes the member's with the first sign-in */
  waitingBasket: string | null;
}

/** An offer of the offers' table that a member has. */
export interface HeldOffer {
  id: number;
  left: number;
  endsAt: number | null;
}

/** A code for the till, and the points that were paid for it. */
export interface TillCode {
  redemption: Redemption;
  price: number;
  /** the offer that it is for */
  offerId: number | null;
  /** a sample code whose clock stands still until somebody asks for it */
  startsWhenSeen: boolean;
}

/** A failure that waits for the next matching request. */
export interface FailureRule {
  on: string;
  num?: number;
  status?: number;
  message?: string;
  body?: string;
  delay?: number;
  drop?: 'before' | 'after';
  challenge?: boolean;
  times: number;
}

/** What the routes are given. `state` is replaced by a reset, so read it anew in each request. */
export interface Platform {
  state: State;
}

export function createState(): State {
  return {
    baskets: new Map(),
    orders: new Map(),
    members: new Map(),
    tokens: new Map(),
    cards: new Map(),
    giftSpending: new Map(),
    checkouts: new Map(),
    signInCodes: new Map(),
    failures: [],
    prints: [],
    lastId: 1000,
  };
}

export function nextId(state: State) {
  return ++state.lastId;
}

/** An id that nobody guesses: it opens a basket or an order for whoever knows it. Tests read its number, so the rest is letters. */
export function secretId(kind: string, number: number): string {
  const letters = [...randomBytes(16)].map((byte) => String.fromCharCode(97 + (byte % 26)));
  return `${kind}-${number}-${letters.join('')}`;
}
