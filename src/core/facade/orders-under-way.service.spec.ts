import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasketProduct } from '../models/basket-product.model';
import { Order } from '../models/order.model';
import { SubmitPayment } from '../models/submit-payment.model';
import { User } from '../models/user.model';
import { dayjs } from '../util/date';
import { HOUR } from '../util/within';
import { basketAt, facadeWith, member, offline, refusal, restaurant } from './facade-fixture';
import { OrderRelease } from './order-release.service';
import { OrderOutcome, OrdersUnderWay } from './orders-under-way.service';

const ann = member({ userguid: 'ann' });
const fries = (id: number) => new BasketProduct({ id, name: 'Fries' });
const order = (id: string, data: object = {}) =>
  new Order({
    id,
    vendorid: 101,
    total: 10,
    products: [fries(1)],
    deliverymode: 'pickup',
    timemode: 'asap',
    timeplaced: dayjs(),
    status: 'Pending Manual Fire',
    ...data,
  });
const fromNow = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** A guest or member with fries for $10 in the bag, and a platform that holds the response until `respond`. */
function atCheckout(user: object | null = ann, data: object = {}) {
  let respond!: (answer: unknown) => void;
  const response = new Promise((done) => (respond = done));
  const platform = { isConnected: true, isOrder: true, orders: [order('o2')] };
  const ask = (answer: () => unknown) => () => (platform.isConnected ? answer() : offline());
  const started: string[] = [];
  const facade = facadeWith({
    multiplePayments: () => response,
    isSubmitted: ask(() => platform.isOrder),
    getBasket: ask((): unknown => (platform.isOrder ? refusal(209) : basketAt(101))),
    recent: ({ userguid }: User) => (userguid === 'ann' ? ask(() => platform.orders)() : []),
    recentOf: ask(() => platform.orders),
    validate: (basket: unknown) => basket,
    createBasket: basketAt(102, { id: 'b2' }),
    submitManulFire: ({ id }: Order) => {
      started.push(id);
      return order(id, { status: 'In Progress', success: true });
    },
  });
  facade.dispatch('AUTHENTICATE', user);
  facade.dispatch('SET_LOCATION', restaurant(101));
  facade.dispatch('SET_BASKET', basketAt(101, { total: 10, products: [fries(1)], ...data }));
  return { ...facade, respond, platform, started };
}

type Meanwhile = (facade: ReturnType<typeof atCheckout>) => unknown;
const signOut: Meanwhile = ({ actions }) => actions.userLoggedOut();
const neverArrive: Meanwhile = ({ platform }) => (platform.isOrder = false);
const orderElsewhere: Meanwhile = ({ platform }) =>
  (platform.orders = [order('o3', { products: [fries(5)] }), order('o2')]);
const beginOtherBag: Meanwhile = ({ dispatch }) => {
  dispatch('SET_LAST_SESSION_ORDER', { orderResponse: { id: 'o1' } });
  dispatch('SET_BASKET', basketAt(101, { id: 'b9' }));
};

beforeEach(() => void vi.useFakeTimers());

interface Case {
  user?: null;
  answer?: unknown;
  meanwhile?: Meanwhile;
  /** How many seconds the connection is lost. */
  lost?: number;
  outcomes: OrderOutcome['kind'][];
  /** `shows` is the order of the confirmation. `starts` are the orders that the kitchen starts. */
  shows?: string;
  starts?: string[];
}

test.each<[string, Case]>([
  ['gets a response', { outcomes: ['placed'], shows: 'o2' }],
  [
    'gets a response after another tab has started a bag',
    { meanwhile: beginOtherBag, outcomes: ['placed'], shows: 'o2' },
  ],
  ['gets a response after the member has signed out', { meanwhile: signOut, outcomes: ['sent'] }],
  ['is refused', { answer: refusal(203), outcomes: ['refused'], starts: [] }],
  ['is refused because the session has ended', { answer: refusal(202, '', 401), outcomes: ['refused'], starts: [] }],
  [
    'is refused by another server',
    { answer: new HttpErrorResponse({ status: 404 }), outcomes: ['refused', 'placed'], shows: 'o2' },
  ],
  ['was sent before', { answer: refusal(209), outcomes: ['placed'], shows: 'o2' }],
  [
    'is refused because the browser has sent it twice',
    { answer: refusal(202, 'Your order is being processed.'), outcomes: ['refused', 'placed'], shows: 'o2' },
  ],
  ['has no response', { answer: offline(), outcomes: ['placed'], shows: 'o2' }],
  ['has no response, and belongs to a guest', { user: null, answer: offline(), outcomes: ['sent'], starts: [] }],
  [
    'has no response, and never arrived',
    { answer: offline(), meanwhile: neverArrive, outcomes: ['refused'], starts: [] },
  ],
  [
    'has no response, and looks like another order',
    { answer: offline(), meanwhile: orderElsewhere, outcomes: ['placed'], shows: 'o2', starts: ['o3', 'o2'] },
  ],
  ['is unclear for a while', { answer: offline(), lost: 45, outcomes: ['unclear', 'placed'], shows: 'o2' }],
  [
    'is unclear when the member signs out',
    { answer: offline(), lost: 45, meanwhile: signOut, outcomes: ['unclear', 'sent'] },
  ],
])(
  'an order that %s',
  async (_, { user, answer = order('o2'), meanwhile, lost = 0, outcomes, shows, starts = ['o2'] }) => {
    const facade = atCheckout(user);
    const { actions, now, sent, platform, started } = facade;
    const told: string[] = [];
    const tell = (outcome: OrderOutcome): void => {
      told.push(outcome.kind);
      if (outcome.kind === 'unclear') void outcome.settled.then(tell);
      if (outcome.kind === 'refused') void outcome.later?.then(tell);
    };
    void actions.placeOrder(new SubmitPayment()).then(tell);
    await fromNow(1);
    platform.isConnected = !lost;
    void meanwhile?.(facade);
    facade.respond(answer);
    await fromNow(lost || 6);
    platform.isConnected = true;
    window.dispatchEvent(new Event('online'));
    await fromNow(1);
    expect([told, now().lastSessionOrder?.orderResponse?.id, started]).toEqual([outcomes, shows, starts]);
    if (meanwhile !== signOut) return;
    // The session ends last, because only the member's own token finds the order.
    expect(sent.indexOf('logout')).toBeGreaterThan(sent.indexOf('submitManulFire'));
    // A copy of the basket could be charged, too.
    expect([now().basket, sent.includes('createBasket')]).toEqual([null, false]);
  },
);

test('a restarted kiosk signs out the member, but still finds the order', async () => {
  void atCheckout().actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  TestBed.resetTestingModule();
  const { actions, now, sent, platform, started } = atCheckout();
  platform.isOrder = false;
  void actions.userLoggedOut();
  expect([now().authentication, JSON.stringify(localStorage)]).toEqual([null, expect.not.stringContaining('tk-1')]);
  await fromNow(9);
  expect([started, sent.includes('logout')]).toEqual([[], false]);
  platform.isOrder = true;
  await fromNow(2);
  expect([started, sent.includes('logout')]).toEqual([['o2'], true]);
});

test('a member who closes the app while paying learns the next day that the order was not started', async () => {
  void atCheckout().actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  TestBed.resetTestingModule();
  const [then, now] = [dayjs(), dayjs().add(20, 'hour')];
  vi.setSystemTime(now.valueOf());
  const { now: state, platform, started, alerts } = atCheckout();
  // The member has ordered the same food on another device.
  platform.orders = [order('o3', { timeplaced: now, status: 'Completed' }), order('o2', { timeplaced: then })];
  await fromNow(1);
  expect([state().lastSessionOrder?.orderResponse?.id, state().basket, started, alerts()]).toEqual([
    'o2',
    null,
    [],
    [],
  ]);
  expect(TestBed.inject(OrderRelease).missed()).toEqual({ o2: 'given up' });
});

test('a member whose connection returns after an hour learns that the order was not started', async () => {
  const { actions, now, platform, respond, started, alerts } = atCheckout();
  platform.isConnected = false;
  void actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  respond(offline());
  await fromNow(62 * 60);
  platform.isConnected = true;
  void actions.getBasket(true);
  await fromNow(1);
  expect([now().lastSessionOrder?.orderResponse?.id, started, alerts()]).toEqual(['o2', [], []]);
  expect(TestBed.inject(OrderRelease).missed()).toEqual({ o2: 'given up' });
});

test.each<[string, object, RegExp, number?]>([
  ['is for now', { deliverymode: 'pickup', timemode: 'asap' }, /open the link in your email/],
  ['waits for the guest', { deliverymode: 'dinein', timemode: 'manualfire' }, /open the link in your email/],
  ['is for later', { deliverymode: 'pickup', timemode: 'advance' }, /check your email/],
  ['is delivered', { deliverymode: 'dispatch', timemode: 'asap' }, /check your email/],
  ['is two hours old', { deliverymode: 'pickup', timemode: 'asap' }, /call the restaurant/, 2],
])('a guest who reloads the page while paying reads how to get the food if the order %s', async (...args) => {
  const [, data, text, hours = 0] = args;
  void atCheckout(null, data).actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  TestBed.resetTestingModule();
  vi.setSystemTime(Date.now() + hours * HOUR);
  const { alerts } = atCheckout(null, data);
  await fromNow(1);
  expect(alerts().map(({ description }) => String(description))).toEqual([expect.stringMatching(text)]);
});

test('a member whose clock is ahead, and who can’t read the platform’s, reads how the kitchen can begin', async () => {
  const { actions, platform, respond, started } = atCheckout(ann, { deliverymode: 'pickup', timemode: 'asap' });
  platform.orders = [order('o2', { timeplaced: dayjs().subtract(2, 'hour') })];
  respond(offline());
  const outcome = actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  const notice = expect.objectContaining({ message: expect.stringMatching(/open the link in your email/) });
  expect([await outcome, started]).toEqual([{ kind: 'sent', notice }, []]);
});

test('an order without a response keeps a session open for an hour at most', async () => {
  const { actions, sent, platform, respond } = atCheckout();
  platform.isConnected = false;
  void actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  respond(offline());
  void actions.userLoggedOut();
  await fromNow(59 * 60);
  expect(sent).not.toContain('logout');
  await fromNow(60);
  expect(sent).toContain('logout');
  platform.isConnected = true;
  await fromNow(60);
  expect(sent).not.toContain('recentOf');
});

test('the next guest of a kiosk orders while the last order has no response', async () => {
  const { actions, dispatch, respond } = atCheckout();
  const orders = TestBed.inject(OrdersUnderWay);
  const phases = () => ['b1', 'b2'].map((id) => orders.phaseOf(id));
  void actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  dispatch('SESSION_ENDED', { withBasket: true });
  await actions.createBasket(102);
  expect(phases()).toEqual(['sent', undefined]);
  void actions.placeOrder(new SubmitPayment(), { send: () => new Promise(() => undefined) });
  respond(order('o2'));
  await fromNow(1);
  expect(phases()).toEqual([undefined, 'sent']);
});

test.each([
  ['has changed', { total: 12 }, 'changed'],
  ['was ordered in another tab', null, 'sent'],
])('a basket that %s is not sent', async (_, basket, kind) => {
  const { actions, sent, dispatch } = atCheckout();
  if (!basket) dispatch('SET_LAST_SESSION_ORDER', { basket: { id: 'b1' } });
  dispatch('SET_BASKET', basket && basketAt(101, basket));
  const outcome = await actions.placeOrder(new SubmitPayment(), { agreed: { id: 'b1', vendorid: 101, total: 10 } });
  expect([outcome, sent.includes('multiplePayments')]).toEqual([{ kind }, false]);
});

test('an old order of a signed-out member is not started while the next member is signed in', async () => {
  const { actions, dispatch, platform, respond, started } = atCheckout();
  void actions.placeOrder(new SubmitPayment());
  await fromNow(1);
  void actions.userLoggedOut();
  dispatch('AUTHENTICATE', member({ userguid: 'bob' }));
  await actions.getRecentOrders(true);
  platform.orders.push(order('o1', { timeplaced: dayjs().subtract(2, 'day') }));
  respond(offline());
  await fromNow(6);
  expect(started).toEqual(['o2']);
});

test('an order that the platform accepts just after the time limit is not reported as refused', async () => {
  const { actions, platform, respond } = atCheckout();
  const outcome = actions.placeOrder(new SubmitPayment());
  platform.isOrder = false;
  await fromNow(60);
  respond(offline());
  await fromNow(2);
  platform.isOrder = true;
  await fromNow(4);
  expect(await outcome).toMatchObject({ kind: 'placed' });
});
