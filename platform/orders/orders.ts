/*
 * Stores orders and works out their progress from the clock whenever it is asked for, so no timer
 * has to move an order along. Placing freezes a basket into an order with a few timestamps; the
 * helpers derive a start and an end from these, and the status follows from the two. Readers get a
 * copy with the present state, while the stored order keeps its initial status. Cancelling and
 * crediting share the `settled` flag, which keeps an order from being credited again. Sample
 * orders are placed in the same way and get their own timestamps afterwards.
 */
import { basketOf, createBasket, isDelivery, storeOf } from '../baskets/baskets';
import { faultsOf, isOffSale } from '../baskets/lines';
import { clock, fromWallClock, MINUTE, wallClock } from '../ground/clock';
import { cents } from '../ground/money';
import type { Address, Basket, Order, Store } from '../ground/records';
import {
  nextId,
  secretId,
  type LineInput,
  type Member,
  type OpenBasket,
  type PlacedOrder,
  type State,
} from '../ground/state';
import { refundCanceledOrder, creditCompletedOrder } from '../members/loyalty';

/** Time from the start of an order until it should be ready. */
const LEAD = 10 * MINUTE;

/**
 * In these modes the guest announces the arrival, so orderNow reports 'Not Arrived' or 'Arrived'
 * for them.
 */
const hasArrival = (mode: string) => mode === 'curbside' || mode === 'drivethru';
/**
 * Decides whether the kitchen waits for `releasedAt`. An 'asap' order for 'curbside' waits, one
 * for 'dinein' or a delivery doesn't, and 'manualfire' waits in every delivery mode.
 */
const waitsForRelease = ({ timemode, deliverymode }: Pick<Order, 'timemode' | 'deliverymode'>) =>
  timemode === 'manualfire' || (timemode === 'asap' && deliverymode !== 'dinein' && !isDelivery(deliverymode));

/** Turns a basket into an order, without checks and payment. */
export function placeOrder(
  state: State,
  basket: OpenBasket,
  details: Partial<Pick<PlacedOrder, 'contact' | 'giftCharges' | 'sample' | 'placedAt'>> & { id?: string } = {},
): PlacedOrder {
  const store = storeOf(basket);
  const placedAt = details.placedAt ?? clock.now().getTime();
  // The time of placing is passed on, so that a backdated order is built for its own moment
  // instead of the present one.
  const order = orderOf(basketOf(basket, new Date(placedAt)), store, nextId(state), placedAt);
  // Must happen before the order is stored, because the map is keyed by this id. `oloid` and
  // `orderref` keep the generated number.
  if (details.id) order.id = details.id;
  const placed: PlacedOrder = {
    order,
    basketId: basket.id,
    memberId: basket.memberId,
    placedAt,
    releasedAt: null,
    arrivedAt: null,
    arrivals: 0,
    canceledAt: null,
    startsWhenSeen: false,
    settled: false,
    reward: basket.reward,
    contact: details.contact ?? { firstname: '', lastname: '', emailaddress: '', contactnumber: '' },
    giftCharges: details.giftCharges ?? [],
    sample: details.sample ?? false,
  };
  // Orders that need no release start the moment they are placed. The others keep `null`:
  // startedAt works out a start for 'advance' orders, and the rest stay waiting.
  if (order.timemode === 'asap' && !waitsForRelease(order)) placed.releasedAt = placedAt;
  basket.submitted = true;
  state.orders.set(placed.order.id, placed);
  return placed;
}

/**
 * One number feeds all three identifiers: 7 gives the `oloid` "10000007" and the `orderref`
 * "ref-7". The status, arrival, unavailable products and editability set here are initial values,
 * which orderNow replaces in its copy.
 */
function orderOf(basket: Basket, store: Store, number: number, placedAt: number): Order {
  return {
    id: secretId('o', number),
    oloid: String(10_000_000 + number),
    orderref: `ref-${number}`,
    vendorid: store.id,
    vendorname: store.name,
    vendorextref: store.extref,
    status: 'Scheduled',
    timeplaced: wallClock(new Date(placedAt), store.utcoffset),
    readytime: basket.timewanted ?? basket.earliestreadytime,
    arrivalstatus: null,
    timemode: basket.timemode,
    deliverymode: basket.deliverymode,
    deliveryaddress: basket.deliveryaddress,
    customfields: basket.customfields,
    products: basket.products,
    fees: basket.fees,
    discounts: basket.discounts,
    subtotal: basket.subtotal,
    salestax: basket.salestax,
    tip: basket.tip,
    total: basket.total,
    discount: basket.discount,
    customerhandoffcharge: basket.customerhandoffcharge,
    taxes: [{ label: 'Tax', tax: basket.salestax }],
    unavailableproducts: [],
    iseditable: true,
    hasolopass: false,
    posreferenceresponse: null,
    billingaccountid: null,
    billingaccountids: [],
  };
}

/** An order of the sample data, without payment and points. */
export interface SampleOrder extends Partial<Pick<PlacedOrder, 'releasedAt' | 'canceledAt' | 'startsWhenSeen'>> {
  /**
   * Without an id, the one that placeOrder generates stays.
   */
  id?: string;
  vendorid: number;
  deliverymode: string;
  memberId?: string | null;
  lines: LineInput[];
  placedAt: number;
  timemode?: OpenBasket['timemode'];
  timewanted?: string | null;
  deliveryaddress?: Address | null;
}

/**
 * Builds a real basket and places it, so that sample orders get their sums and products in the
 * same way as others. The times and flags are overridden after that, since placeOrder sets its
 * own.
 */
export function addOrder(state: State, sample: SampleOrder): PlacedOrder {
  const { id, vendorid, memberId = null, lines, placedAt, ...details } = sample;
  const { deliverymode, timemode = 'asap', timewanted = null, deliveryaddress = null } = details;
  const basket = createBasket(state, vendorid, memberId);
  // Has to precede placeOrder, which reads the mode and the times from the basket. The release and
  // cancel times in `details` belong to the order and are left out here.
  Object.assign(basket, { deliverymode, timemode, timewanted, deliveryaddress });
  // Copies each line with a fresh id, so the caller's lines stay unchanged.
  basket.lines = lines.map((line) => ({ ...line, id: nextId(state) }));
  const placed = placeOrder(state, basket, { id, placedAt, sample: true });
  // Without a release time in the sample, the one from placeOrder stays, so an 'asap' order for
  // 'dinein' still starts at once.
  placed.releasedAt = sample.releasedAt ?? placed.releasedAt;
  placed.canceledAt = sample.canceledAt ?? null;
  placed.startsWhenSeen = sample.startsWhenSeen ?? false;
  // Keeps settleOrders from crediting points for sample orders.
  placed.settled = true;
  return placed;
}

/**
 * Returns when the kitchen started, or `null`. An order for later today starts after two minutes, so that its progress
 * can be tried out. One for another day starts shortly before its time.
 */
function startedAt({ order, placedAt, releasedAt }: PlacedOrder) {
  // A release time wins over any calculation. Without one, only an 'advance' order with a ready
  // time can start by itself; the others return `null` here.
  if (releasedAt !== null || order.timemode !== 'advance' || !order.readytime) return releasedAt;
  // The first eight characters are the day. Both texts are in the store's local time, so they
  // compare without conversion.
  const isSameDay = order.readytime.slice(0, 8) === order.timeplaced.slice(0, 8);
  const ready = () => fromWallClock(order.readytime!, storeOf(order).utcoffset).getTime();
  // An order placed at 9:00 for 18:00 the same day starts at 9:02. One for 12:30 on another day
  // starts at 12:20.
  const start = isSameDay ? placedAt + 2 * MINUTE : ready() - LEAD;
  // A start that still lies ahead is reported as `null`, so statusOf needs no comparison of its
  // own.
  return clock.now().getTime() >= start ? start : null;
}

/** Whether an order is for a later day. */
export function isForLater({ order }: PlacedOrder): boolean {
  // "Today" is taken at the store, not on the server, because `readytime` is in the store's local
  // time as well.
  const today = wallClock(clock.now(), storeOf(order).utcoffset).slice(0, 8);
  return !!order.readytime && order.readytime.slice(0, 8) > today;
}

/** Curbside orders complete a minute after arrival, at the latest four minutes after the start. */
function completedAt({ order, arrivedAt }: PlacedOrder, started: number) {
  if (order.deliverymode !== 'curbside') return started + 2 * MINUTE;
  const latest = started + 4 * MINUTE;
  // With a start at 12:00, an arrival at 12:01 completes the order at 12:02. An arrival before the
  // start counts from the start, which gives 12:01, and one at 12:03:30 is capped at 12:04.
  return arrivedAt === null ? latest : Math.min(latest, Math.max(started, arrivedAt) + MINUTE);
}

function statusOf(placed: PlacedOrder): Order['status'] {
  // Comes first, so that a canceled order stays canceled however much time passes.
  if (placed.canceledAt !== null) return 'Canceled';
  const started = startedAt(placed);
  if (started === null) return waitsForRelease(placed.order) ? 'Pending Manual Fire' : 'Scheduled';
  return clock.now().getTime() >= completedAt(placed, started) ? 'Completed' : 'In Progress';
}

/** The order with its present state, which depends on the time since it started. */
export function orderNow(placed: PlacedOrder): Order {
  const { order, arrivedAt } = placed;
  const status = statusOf(placed);
  let arrivalstatus: Order['arrivalstatus'] = null;
  if (hasArrival(order.deliverymode)) arrivalstatus = arrivedAt === null ? 'Not Arrived' : 'Arrived';
  // Deliveries have no arrival of the guest, so this field stays `null` for them until the order
  // is completed.
  if (isDelivery(order.deliverymode) && status === 'Completed') arrivalstatus = 'Delivered';
  // Checked at each read, so a line can move to the unavailable products after the order was
  // placed, without a change to the stored order.
  const isGone = (line: Order['products'][number]) => isOffSale(line) || !!faultsOf(line).goneOnceOrdered;
  const products = order.products.filter((line) => !isGone(line));
  const unavailableproducts = order.products.filter(isGone);
  const iseditable = status === 'Scheduled' || status === 'Pending Manual Fire';
  // Returns a copy. `placed.order.status` stays 'Scheduled', so code that needs the status has to
  // call this method.
  return { ...order, status, arrivalstatus, products, unavailableproducts, iseditable };
}

/** Starts the time of a sample order at the first request for it, so that its progress can be watched. */
export function startOnFirstRequest(placed: PlacedOrder) {
  if (!placed.startsWhenSeen) return;
  const now = clock.now();
  const { utcoffset } = storeOf(placed.order);
  // Clearing the flag makes this happen once; otherwise each request would start the order anew.
  placed.startsWhenSeen = false;
  placed.placedAt = now.getTime();
  // An order without a release time keeps waiting for it and doesn't start just because it was
  // seen.
  if (placed.releasedAt !== null) placed.releasedAt = now.getTime();
  placed.order.timeplaced = wallClock(now, utcoffset);
  // Moves the ready time along with the start, so that the two still fit together.
  placed.order.readytime = wallClock(new Date(now.getTime() + LEAD), utcoffset);
}

/** Credits the points of orders that were completed since the last request. */
export function settleOrders(state: State) {
  for (const placed of state.orders.values()) {
    // The two flags are tested first, so the present state is worked out just for orders that can
    // still earn points.
    if (placed.settled || placed.startsWhenSeen || orderNow(placed).status !== 'Completed') continue;
    // Marks the order as done, so that the next call passes over it.
    placed.settled = true;
    creditCompletedOrder(state, placed);
  }
}

/** Refunds gift cards and points, too. */
export function cancelOrder(state: State, placed: PlacedOrder) {
  placed.canceledAt = clock.now().getTime();
  // Takes the order out of settleOrders, so that no points are credited for it later.
  placed.settled = true;
  const member = state.members.get(placed.memberId ?? '');
  // The negative amount turns the charge around: 20 taken at payment becomes -20 here and raises
  // the balance by 20.
  for (const [card, amount] of placed.giftCharges) takeFromGiftCard(state, member, card, -amount);
  refundCanceledOrder(state, placed);
}

/** `card` is a card number, or the id of a saved gift card. */
export function takeFromGiftCard(state: State, member: Member | null | undefined, card: string, amount: number) {
  const saved = member?.accounts.find(({ accountid }) => accountid === card);
  // A saved card with a balance other than `null` is changed directly. For any other card the
  // spending is added up under its number, and a refund lowers that sum.
  if (saved?.balance) saved.balance.balance = cents(saved.balance.balance - amount);
  else state.giftSpending.set(card, (state.giftSpending.get(card) ?? 0) + amount);
}

/**
 * Seconds since the start, in ascending order, because deliveriesOf takes the last step that was
 * reached. The entry for 0 guarantees a match, and 120 is the moment when a delivery order
 * completes.
 */
const DELIVERY_STEPS: [number, string][] = [
  [0, 'Pending'],
  [20, 'Driver Assigned'],
  [50, 'Picked Up'],
  [70, 'Out For Delivery'],
  [120, 'Delivery Complete'],
];

export function deliveriesOf(placed: PlacedOrder) {
  const now = clock.now().getTime();
  const started = startedAt(placed);
  // A release time may lie ahead of the clock. Without this test, the seconds would be negative
  // and no step would match.
  const isUnderWay = started !== null && started <= now;
  if (!isDelivery(placed.order.deliverymode) || !isUnderWay || placed.canceledAt !== null) return [];
  const seconds = (now - started) / 1000;
  // After 60 seconds the steps for 0, 20 and 50 match, which gives 'Picked Up'. `since` is 0 on
  // the first step, so the driver's name and number stay `null` until second 20.
  const [since, status] = DELIVERY_STEPS.filter(([from]) => seconds >= from).at(-1)!;
  return [
    {
      id: `d-${placed.order.id}`,
      status,
      drivername: since ? 'Robin' : null,
      driverphonenumber: since ? '(937) 555 0177' : null,
      deliveryservice: placed.order.deliverymode === 'dispatch' ? 'Quick Wheels' : "Mapley's",
    },
  ];
}
