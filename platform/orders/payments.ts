/*
 * Takes the payment for a basket and creates the order in two phases. First each payment account
 * goes through the entry for its method, which either throws a refusal or describes its effects.
 * Then `submit` applies these effects, places the order and cancels the one it replaces. A method
 * must therefore not change balances or accounts itself, or a refusal of the next account would
 * leave a part of the payment behind. New, tokenized and saved cards get their result from the
 * same last-four-digits lookup.
 */
import { storeOf, sumsOf } from '../baskets/baskets';
import { refusalOf } from '../baskets/checks';
import { lineOf } from '../baskets/lines';
import { clock, HOUR, MINUTE } from '../ground/clock';
import { ORDERING_NUMBERS, Refusal } from '../ground/errors';
import { cents, sum } from '../ground/money';
import type { Account, Store } from '../ground/records';
import { nextId, type Member, type OpenBasket, type PlacedOrder, type State } from '../ground/state';
import { recordPlacedOrder } from '../members/loyalty';
import { CARD_OUTCOMES, REFUSED, type CardOutcome } from './cards.data';
import { giftBalance } from './gift-cards';
import { cancelOrder, placeOrder, takeFromGiftCard } from './orders';

interface PaymentAccount {
  billingmethod: string;
  amount: number;
  billingaccountid?: string;
  billingfields?: { name: string; value: string }[];
  saveonfile?: boolean | string;
  /** an alias from the card fields, or the number itself from the checkout frame */
  cardnumber?: string;
  cvv?: string;
  cardlastfour?: string;
  expiryyear?: string;
  expirymonth?: string;
}

export interface Payment extends Partial<PaymentAccount>, Partial<PlacedOrder['contact']> {
  billingaccounts?: PaymentAccount[];
}

interface Payer {
  state: State;
  store: Store;
  member: Member | null;
}

/** The effects of one payment account, applied once all accounts are accepted. */
interface Charge {
  /**
   * The card number or the id of a saved account, with the amount, in the form that
   * takeFromGiftCard expects.
   */
  gift?: [string, number];
  /**
   * A card to add to the member's accounts once the payment is accepted.
   */
  keep?: Account;
  outcome?: CardOutcome;
}

/** Checks a basket and its payment, then creates the order. A refusal charges nothing. */
export function submit(state: State, basket: OpenBasket, payment: Payment, member: Member | null) {
  const store = storeOf(basket);
  const refusal = refusalOf(state, basket);
  if (refusal) throw refusal;
  // The total comes from the basket, and chargesOf holds the amounts in the payment against it.
  const { total } = sumsOf(basket, store, basket.lines.map(lineOf));
  const charges = chargesOf(payment, total, { state, store, member });

  // Kept with the order as well, since cancelOrder needs the cards and amounts for the refund.
  const giftCharges = charges.flatMap(({ gift }) => (gift ? [gift] : []));
  for (const [card, amount] of giftCharges) takeFromGiftCard(state, member, card, amount);
  member?.accounts.push(...charges.flatMap(({ keep }) => keep ?? []));
  const { firstname = '', lastname = '', emailaddress = '', contactnumber = '' } = payment;
  const placed = placeOrder(state, basket, {
    contact: { firstname, lastname, emailaddress, contactnumber },
    giftCharges,
  });
  recordPlacedOrder(state, placed);
  const replaced = state.orders.get(basket.replaces ?? '');
  // Runs after the new order is in place, so a refused payment leaves the old order as it was. An
  // order that is already canceled is skipped, or its gift cards would be refunded twice.
  if (replaced && replaced.canceledAt === null) cancelOrder(state, replaced);
  // The first account with an outcome decides how the response behaves. Without one, nothing is
  // added to `placed`.
  return { placed, ...charges.find(({ outcome }) => outcome)?.outcome };
}

function chargesOf(payment: Payment, total: number, payer: Payer): Charge[] {
  // Without `billingaccounts`, the payment is for the total.
  const whole = { ...payment, billingmethod: payment.billingmethod ?? '', amount: total };
  const accounts = payment.billingaccounts ?? [whole];
  if (accounts.length > 1 && !payer.store.supportssplitpayments) {
    throw Refusal.ordering(202, 'This restaurant takes one payment for an order.');
  }
  // Goes through `cents` before the strict comparison, because sums of fractions are inexact: 0.1
  // + 0.2 isn't 0.3.
  const paid = cents(sum(accounts.map(({ amount }) => Number(amount))));
  if (paid !== total) throw REFUSED.payment();
  return accounts.map((account) => {
    // The own-property test keeps names such as "constructor" from finding something inherited;
    // they are refused like any unknown method.
    const method = Object.hasOwn(METHODS, account.billingmethod) ? METHODS[account.billingmethod] : undefined;
    if (!method) throw REFUSED.payment();
    return method(account, payer);
  });
}

/**
 * Maps a billing method to its check. An empty charge means that the account is accepted and has
 * no further effect here.
 */
const METHODS: Record<string, (account: PaymentAccount, payer: Payer) => Charge> = {
  creditcard: payByCard,
  creditcardtoken: ({ cardlastfour = '' }) => ({ outcome: outcomeOf(cardlastfour) }),
  billingaccount: paySaved,
  storedvalue: ({ billingfields = [], amount }, { state }) => {
    const field = (name: string) => billingfields.find((entry) => entry.name === name)?.value ?? '';
    // Drops spaces and other separators, so "1234 5678" becomes "12345678".
    const number = field('number').replace(/\D/g, '');
    const { success, balance } = giftBalance(state, number, field('pin'));
    // Just compares. The amount is taken in `submit`, after the other accounts have passed too.
    if (!success || balance < amount) throw Refusal.ordering(203);
    return { gift: [number, amount] };
  },
  cash: ({ amount }, { store }) => {
    const { maximumpayinstoreorder: most } = store;
    // The limit itself is allowed: with 50, an amount of 50 passes and 50.01 is refused. A limit
    // of 0 or `null` means none.
    if (most && amount > most) throw Refusal.ordering(202, `Orders above $${most} are paid in advance.`);
    return {};
  },
  digitalwallet: () => ({}),
  prepaid: () => ({}),
};

/**
 * The checks run from the number to the security code to the expiry, and the first failure decides
 * the refusal. The outcome comes last, so it applies to well-formed cards.
 */
function payByCard(account: PaymentAccount, { state, member }: Payer): Charge {
  const { cardnumber: number, cvv } = cardBehind(state, account);
  if (!/^\d{13,19}$/.test(number)) throw REFUSED.cardNumber();
  if (!/^\d{3,4}$/.test(cvv)) throw REFUSED.securityCode();
  // Month 3 of 2029 becomes "03/29".
  const expiration = `${String(account.expirymonth).padStart(2, '0')}/${String(account.expiryyear).slice(-2)}`;
  if (hasExpired(expiration)) throw REFUSED.expired();
  const outcome = outcomeOf(number);
  // The flag can arrive as a boolean or as text, so it is compared as text. Guests have no
  // accounts to save to.
  const saves = member && String(account.saveonfile) === 'true';
  return { outcome, keep: saves ? savedCard(`acc-${nextId(state)}`, number, expiration) : undefined };
}

function paySaved({ billingaccountid, amount }: PaymentAccount, { member }: Payer): Charge {
  const saved = member?.accounts.find(({ accountid }) => accountid === String(billingaccountid));
  if (!saved) throw REFUSED.payment();
  if (saved.accounttype === 'giftcard') {
    if ((saved.balance?.balance ?? 0) < amount) throw Refusal.ordering(203);
    // Uses the account id instead of a number, by which takeFromGiftCard finds the saved balance.
    return { gift: [saved.accountid, amount] };
  }
  if (hasExpired(saved.expiration)) throw REFUSED.savedExpired();
  // A saved card keeps just its last four digits, which is all that outcomeOf reads.
  return { outcome: outcomeOf(saved.cardsuffix) };
}

/** Resolves an alias, which the app has instead of the card number. */
function cardBehind(state: State, { cardnumber = '', cvv = '' }: PaymentAccount) {
  const id = /^cc-(.+)$/.exec(cardnumber)?.[1];
  // Without the alias prefix, the text is the number itself, possibly typed with spaces or dashes.
  if (!id) return { cardnumber: cardnumber.replace(/[\s-]/g, ''), cvv };
  const card = state.cards.get(id);
  // An alias works for ten minutes after the card was stored, and the security code's alias must
  // carry the same id.
  if (!card || cvv !== `cvv-${id}` || clock.now().getTime() > card.at + 10 * MINUTE) throw REFUSED.payment();
  return card;
}

/** "12/29" is valid until the end of that month in every time zone. */
function hasExpired(expiration: string) {
  const [month, year] = expiration.split('/').map(Number);
  // `Date.UTC` counts months from 0, so 12 and 29 give January 1, 2030, the end of December 2029.
  // Twelve more hours cover the zones furthest behind UTC. The negated comparison also treats an
  // unreadable date as expired, since comparing NaN is false.
  return !(Date.UTC(2000 + year, month) + 12 * HOUR > clock.now().getTime());
}

function outcomeOf(number: string): CardOutcome | undefined {
  const lastFour = number.slice(-4);
  const num = Number(lastFour);
  // Digits with a leading zero can name a refusal directly: "0203" gives number 203, if that is a
  // listed one.
  if (lastFour.startsWith('0') && ORDERING_NUMBERS.includes(num)) throw Refusal.ordering(num);
  const outcome = Object.hasOwn(CARD_OUTCOMES, lastFour) ? CARD_OUTCOMES[lastFour] : undefined;
  // Outcomes without a refusal are returned and shape the response after the order is placed.
  if (outcome?.refusal) throw outcome.refusal();
  return outcome;
}

const CARD_TYPES: Record<string, string> = { 2: 'Mastercard', 3: 'Amex', 4: 'Visa', 5: 'Mastercard', 6: 'Discover' };

/**
 * The first digit decides the card type. With an unlisted one, the type is `null` and the
 * description reads like "Card 1234". Of the number, just the last four digits are kept.
 */
function savedCard(id: string, number: string, expiration: string): Account {
  const [cardtype, cardsuffix] = [CARD_TYPES[number[0]] ?? null, number.slice(-4)];
  return {
    accountid: id,
    accountidstring: id,
    accounttype: 'creditcard',
    cardtype,
    cardsuffix,
    expiration,
    description: `${cardtype ?? 'Card'} ${cardsuffix}`,
    removable: true,
    isdefault: false,
    balance: null,
  };
}
