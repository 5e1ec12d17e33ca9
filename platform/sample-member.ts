/*
 * Fills the state with sample data: the accounts, addresses, favourites, orders and loyalty wallet
 * of a member, and orders of guests. The rows come from data tables and are resolved against the
 * menus, then created through the same functions that the rest of the platform uses. Times are
 * counted back from the present, so the data stays recent whenever it is created.
 */
import { clock, DAY, HOUR, MINUTE, wallClock } from './ground/clock';
import { sum } from './ground/money';
import { nextId, type Member, type State } from './ground/state';
import { earnedEvent, eventOf, usedEvent } from './members/loyalty';
import {
  ACCOUNTS,
  ADDRESSES,
  CHECK_INS,
  FAVES,
  FAVOURITE_STORES,
  GONE_STORE,
  GUEST_ORDERS,
  ORDERS,
  SAVED_PRODUCTS,
  type OrderRow,
} from './members/members.data';
import { giveOffer, offerRow } from './members/offers';
import { savedProduct, type SavedChoice } from './members/saved-products';
import { newCode } from './members/till-codes';
import { optionGroupsOf } from './menu/menu';
import { FREE_REWARD, OFFERS, REWARDS, TILL_OFFER } from './menu/offers.data';
import { addOrder, type SampleOrder } from './orders/orders';
import { lineFor, pickOptions, productAt, type Picked } from './sample-lines';
import { storeById } from './stores/stores';

/**
 * Used for the history and for the balance in fillWallet, so that the two agree.
 */
const EXPIRED_POINTS = 40;
const BONUS_POINTS = 50;

/** Gives Ann, or a copy of this member, data of every kind. */
export function fillAnn(state: State, ann: Member) {
  // Cloned because payments change the balances in these accounts, which would otherwise alter the
  // shared table.
  ann.accounts = structuredClone(ACCOUNTS);
  ann.addresses = structuredClone(ADDRESSES);
  ann.favelocations = [...FAVOURITE_STORES];
  // The lines are built with the row's own store even if the favourite then points to the closed
  // one, because the products are looked up by the row's store.
  ann.faves = FAVES.map(({ name, vendorid, lines, storeIsGone }) => ({
    id: nextId(state),
    name,
    vendorid: storeIsGone ? GONE_STORE.vendorid : vendorid,
    lines: lines.map((line) => lineFor(vendorid, line)),
  }));
  ann.savedproducts = SAVED_PRODUCTS.map(({ name, line, available }) => {
    // Options are looked up on the menu of the first favourite store, while the saved product
    // keeps ids of the chain.
    const groups = optionGroupsOf(productAt(FAVOURITE_STORES[0], line)) ?? [];
    const choices = savedChoices(pickOptions(groups, line.with));
    return {
      id: nextId(state),
      ...savedProduct({ name, product: { chainproductid: line.product, choices } }, available),
    };
  });
  for (const row of ORDERS) addSampleOrder(state, row, ann);
  fillWallet(state, ann);
}

function fillWallet(state: State, ann: Member) {
  // Relies on the order of the rewards table: its first two entries are the ones that were used.
  const [fries, threeOff] = REWARDS;
  const events = [
    ...CHECK_INS.map(([points, daysAgo]) => earnedEvent(points, 'Main Street', daysAgo)),
    eventOf({
      type: 'Bonus',
      title: 'Bonus Points',
      points: BONUS_POINTS,
      description: 'Bonus for your birthday',
      daysAgo: 220,
    }),
    usedEvent(fries.name, fries.price, 'Main Street', 60),
    usedEvent(threeOff.name, threeOff.price, 'Riverside', 200),
    eventOf({
      type: 'ExpiryEvent',
      title: 'Points Expired',
      points: EXPIRED_POINTS,
      description: 'Expired after 365 days',
      daysAgo: 7,
    }),
  ];
  // Newest first, by comparing the dates as text.
  ann.events = events.sort((one, other) => other.date.localeCompare(one.date));
  const earned = BONUS_POINTS + sum(CHECK_INS.map(([points]) => points));
  ann.lifetimePoints = earned;
  // Subtracts what the events above show as used or expired. Lifetime points leave these out, so a
  // new event with points needs a change here too.
  ann.points = earned - fries.price - threeOff.price - EXPIRED_POINTS;

  for (const { id } of OFFERS.filter(({ gift }) => !gift)) giveOffer(ann, id);
  giveOffer(ann, TILL_OFFER);
  // A code for a reward and one for an offer. Both start to expire when the member first loads them.
  ann.tillCodes = [newCode(state, FREE_REWARD), newCode(state, offerRow(OFFERS[1].id))].map((code) => ({
    ...code,
    startsWhenSeen: true,
  }));
}

/**
 * Keeps the nesting and the chain's option ids, whereas lineFor flattens the choices and uses the
 * ids of the store's menu.
 */
const savedChoices = (picked: Picked[]): SavedChoice[] =>
  picked.map(({ option, quantity, inside }) => ({
    chainchoiceid: option.chainoptionid,
    quantity,
    choices: savedChoices(inside),
  }));

export function addGuestOrders(state: State) {
  // The fixed id lets a guest order be found again, and its time starts at the first request.
  for (const row of GUEST_ORDERS) addSampleOrder(state, row, null, { id: row.id, startsWhenSeen: true });
}

function addSampleOrder(state: State, row: OrderRow, member: Member | null, more: Partial<SampleOrder> = {}) {
  const { vendorid, mode, daysAgo, lines, storeIsGone } = row;
  const now = clock.now().getTime();
  // The extra hour puts even an order from 0 days ago into the past.
  const placedAt = now - daysAgo * DAY - HOUR;
  // Taken in the store's own time zone, since the wanted time is local to the store.
  const tomorrow = wallClock(new Date(now + DAY), storeById(vendorid)!.utcoffset).slice(0, 8);
  // Translates a row's state into the fields that lead to it. 'waiting' sets none, so the defaults
  // of an 'asap' order apply and the delivery mode decides whether it waits.
  const states: Record<NonNullable<OrderRow['state']>, Partial<SampleOrder>> = {
    completed: { releasedAt: placedAt },
    'starts when seen': { releasedAt: placedAt, startsWhenSeen: true },
    scheduled: { timemode: 'advance', timewanted: `${tomorrow} 12:30` },
    waiting: {},
    'waiting for the guest': { timemode: 'manualfire' },
    canceled: { canceledAt: placedAt + MINUTE },
  };
  const placed = addOrder(state, {
    vendorid,
    deliverymode: mode,
    memberId: member?.id ?? null,
    lines: lines.map((line) => lineFor(vendorid, line)),
    placedAt,
    deliveryaddress: ['delivery', 'dispatch'].includes(mode) ? { ...ADDRESSES[0] } : null,
    ...states[row.state ?? 'completed'],
    ...more,
  });
  // Comes after placing, which needs a store that exists. From here on, the order names the closed
  // one.
  if (storeIsGone) Object.assign(placed.order, GONE_STORE);
}
