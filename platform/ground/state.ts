import { randomBytes } from 'node:crypto';

import type { Account, Address, BasketReward, LoyaltyEvent, Order, Redemption } from './records';

/**
 * The platform's data. `baskets.ts` and `orders.ts` compute the rest of a basket or an order for each response.
 */
export interface State {
  baskets: Map<string, OpenBasket>;
  orders: Map<string, PlacedOrder>;
  /** by `id` */
  members: Map<string, Member>;
  /** access and refresh tokens, by their text */
  tokens: Map<string, Token>;
  /** entered card data, by transaction id */
  cards: Map<string, { cardnumber: string; cvv: string; at: number }>;
  /** dollars spent, by gift card number */
  giftSpending: Map<string, number>;
  /** sessions of the checkout frame, by access token */
  checkouts: Map<string, { memberId: string | null; expiresAt: number }>;
  /** codes from the sign-in pages of other services; `email` is `null` for a new member */
  signInCodes: Map<string, { email: string | null; provider: string; basketId: string | null; expiresAt: number }>;
  failures: FailureRule[];
  prints: { printer: string; text: string }[];
  /** the last id that `nextId` returned */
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
  /** the basket's time when the line was added; some products fail only at that time */
  addedFor?: string;
}

export interface OpenBasket {
  id: string;
  vendorid: number;
  memberId: string | null;
  timemode: 'asap' | 'advance' | 'manualfire';
  deliverymode: string;
  /** in the restaurant's time; `null` unless `timemode` is "advance" */
  timewanted: string | null;
  lines: BasketLine[];
  tip: number;
  couponcode: string | null;
  reward: BasketReward | null;
  /** the discount when the reward was applied */
  rewardValue?: number;
  deliveryaddress: Address | null;
  /** values of the custom fields, by field id */
  customvalues: Record<number, string>;
  /** milliseconds since 1970, as all times below */
  changedAt: number;
  submitted: boolean;
  /** number of submit requests, including those after the order was made */
  submissions: number;
  /** the order to cancel when this basket is submitted */
  replaces: string | null;
}

export interface PlacedOrder {
  /** `orderNow` computes the present status and arrival */
  order: Order;
  basketId: string;
  memberId: string | null;
  placedAt: number;
  releasedAt: number | null;
  arrivedAt: number | null;
  /** number of accepted arrival requests */
  arrivals: number;
  canceledAt: number | null;
  /** a sample order whose time starts with the first request for it */
  startsWhenSeen: boolean;
  /** whether the order's points are final, as in all sample orders */
  settled: boolean;
  reward: BasketReward | null;
  /** sent with the payment; the guest can create an account from it after the order */
  contact: { firstname: string; lastname: string; emailaddress: string; contactnumber: string };
  /** paid by gift cards (number or account id); refunded when the order is cancelled */
  giftCharges: [string, number][];
  /** whether the order is part of the sample data */
  sample: boolean;
}

interface Token {
  memberId: string;
  kind: 'access' | 'refresh';
  expiresAt: number;
  /** the other token of the pair */
  partner: string;
}

export interface Member {
  id: string;
  email: string;
  password: string;
  confirmed: boolean;
  /** `profiles.punchh` in the profile response */
  profile: Record<string, unknown>;
  accounts: Account[];
  addresses: Address[];
  faves: { id: number; name: string; vendorid: number; lines: LineInput[] }[];
  favelocations: number[];
  savedproducts: { id: number; name: string; [further: string]: unknown }[];
  points: number;
  lifetimePoints: number;
  /** newest first; a cancelled order removes the events with its `orderId` */
  events: (LoyaltyEvent & { orderId?: string })[];
  offers: MemberOffer[];
  tillCodes: TillCode[];
  /** numbers of receipts that already earned points */
  receipts: string[];
  /** consecutive wrong passwords and codes */
  wrongTries: number;
  lockedUntil: number;
  /** the guest's basket, until the member has entered the code for the new account */
  waitingBasket: string | null;
}

/** An offer that a member has. `id` is from `OFFERS`. */
export interface MemberOffer {
  id: number;
  left: number;
  endsAt: number | null;
}

/** A code for the till, and its price in points. */
export interface TillCode {
  redemption: Redemption;
  price: number;
  /** `null` for a reward */
  offerId: number | null;
  /** a sample code whose time starts when the member first loads it */
  startsWhenSeen: boolean;
}

/** A simulated failure or delay. */
export interface FailureRule {
  on: string;
  num?: number;
  status?: number;
  message?: string;
  body?: string;
  delay?: number;
  /**
   * `before` ignores the request and loses the response. `after` loses only the response. `repeat` closes the connection
   * without a response, so that the browser sends the request again.
   */
  drop?: 'before' | 'after' | 'repeat';
  challenge?: boolean;
  times: number;
}

/** Read `state` again in each request, because a reset replaces it. */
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

/**
 * Returns an id that can't be guessed, because it alone opens an order or a guest's basket. Tests parse its number, so
 * the rest is letters.
 */
export function secretId(kind: string, number: number): string {
  const letters = [...randomBytes(16)].map((byte) => String.fromCharCode(97 + (byte % 26)));
  return `${kind}-${number}-${letters.join('')}`;
}
