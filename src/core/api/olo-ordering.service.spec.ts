import { TestBed } from '@angular/core/testing';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { OloReward } from '../models/olo-reward.model';
import { Order } from '../models/order.model';
import { TimeWanted } from '../models/time-wanted.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { OloOrderingService } from './olo-ordering.service';
import { FakeAnswer, FakePlatform } from './platform-fixture';

const basket = new Basket({ id: 'b-1', timemode: 'asap', deliverymode: 'pickup' });
const line = new BasketProduct({ id: 3, productid: 12 });
const order = new Order({ id: '7', deliverymode: 'curbside', restaurant: { allowhandoffchoiceatmanualfire: true } });
const favorite = new FavoriteOrder({ id: 4, products: [] });
const reward = (reference: string, membershipid: number) => new OloReward({ rewardid: 9, reference, membershipid });
/** With version 5, members have no ordering token. The path then contains "null", which an interceptor removes. */
const member = () => new User({ authtoken: CoreEnvironment.supportsAPIv5 ? null : 'tok' });

const CHANGE = 'ttl=600 transformer=basket key=basket update-cache=1';
const LINES = `response-transformer=addToBasket ${CHANGE}`;
const TRANSFER = `response-transformer=transferBasket ${CHANGE}`;
const REORDER = { id: '7', ignoreunavailableproducts: true };
const APART = { ignoreUnavailable: true, noCacheHeaders: true };
const ORDER = 'clear=order-7,recent,7-deliverystatus';

function start(changed: object = {}, answers: Record<string, FakeAnswer> = {}) {
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, supportsAPIv5: true }, changed);
  const platform = new FakePlatform(answers);
  TestBed.configureTestingModule({ providers: [platform.providers] });
  return { platform, ordering: TestBed.inject(OloOrderingService) };
}

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-21T12:00:00'), toFake: ['Date'] }));
type Call = (ordering: OloOrderingService) => Promise<unknown>;
const WEEK = 'gorvel=calendars&gorvel_calendars_from=20261220&gorvel_calendars_to=20261228';

const twoRewards = [
  { reward: reward('A', 1), quantity: 2 },
  { reward: reward('B', 2), quantity: 1 },
];
const byReference = { membershipid: 1, references: ['A', 'A', 'B'] };
const chosen = { handoffmode: 'curbside', customfieldvalues: [] };
const atOnce = new TimeWanted({ hour: 12, ismanualfire: true });

test.each<[string, Call, string, unknown?]>([
  [
    'GET /olo/restaurants/42/menu?gorvel=add-restaurant-to-menu',
    (o) => o.menu(42),
    'ttl=300 transformer=menu key=42_menu',
  ],
  ['GET /olo/products/12/modifiers?includedisabled=true', (o) => o.modifier(null, { id: 12 }, true), 'ttl=300'],
  ['GET /olo/restaurants/42/calendars?from=20261220&to=20261231', (o) => o.schedule(42), 'ttl=600'],
  ['POST /olo/baskets/create', (o) => o.createBasket(42), CHANGE, { vendorid: 42, authtoken: null }],
  ['GET /olo/baskets/b-1', (o) => o.getBasket(basket), 'ttl=600 transformer=basket key=basket'],
  ['GET /olo/baskets/b-1', (o) => o.getBasket(basket, true), CHANGE],
  ['POST /olo/baskets/b-1/products/batch', (o) => o.addToBasket(basket, [line]), LINES, { products: [line] }],
  ['PUT /olo/baskets/b-1/products/batch', (o) => o.updateInBasket(basket, [line]), LINES, { products: [line] }],
  ['DELETE /olo/baskets/b-1/products/3', (o) => o.deleteFromBasket(basket, line), CHANGE],
  ['PUT /olo/baskets/b-1/timewanted', (o) => o.timeWanted(basket, atOnce), CHANGE, { ismanualfire: true }],
  ['DELETE /olo/baskets/b-1/timewanted', (o) => o.asap(basket), CHANGE],
  ['POST /olo/baskets/b-1/validate', (o) => o.validate(basket), CHANGE, {}],
  ['DELETE /olo/baskets/b-1/coupon', (o) => o.removeCoupon(basket, 5), CHANGE, { id: 5 }],
  ['PUT /olo/baskets/b-1/loyaltyrewards/byref', (o) => o.applyRewards(basket, twoRewards), CHANGE, byReference],
  ['DELETE /olo/baskets/b-1/loyaltyrewards/9', (o) => o.removeReward(basket, reward('A', 1)), CHANGE],
  ['POST /olo/baskets/b-1/transfer', (o) => o.transfer(basket, { id: 43 }), TRANSFER, { vendorid: 43 }],
  ['POST /olo/baskets/createfromorder', (o) => o.createBasketFromOrder(order, null, APART), '', REORDER],
  ['POST /pci/submit/b-1', (o) => o.submitBasket(basket, {}), 'clear=1', {}],
  ['POST /pci/submit/b-1', (o) => o.multiplePayments(basket, {}), 'clear=1', {}],
  ['POST /olo/baskets/b-1/submit', (o) => o.makeBasketPayment(basket, {}), 'clear=1', {}],
  ['GET /olo/orders/7', (o) => o.order('7'), 'ttl=300 transformer=order key=order-7'],
  ['POST /olo/orders/7/edit', (o) => o.modifyOrder(order), 'ttl=600 transformer=basket key=basket clear=1'],
  ['POST /olo/orders/7/cancel', (o) => o.cancelOrder(order), ORDER, {}],
  ['POST /olo/orders/byid/7/manualfire', (o) => o.submitManulFire('7', 'pickup', [1]), ORDER, {}],
  ['POST /olo/orders/byid/7/manualfire', (o) => o.submitManulFire(order), ORDER, chosen],
  [
    'GET /olo/users/null/recentorders',
    (o) => o.recent(member(), true),
    'ttl=300 transformer=recent key=recent update-cache=1',
  ],
  [`GET /olo/users/null/favelocations?${WEEK}`, (o) => o.favoriteLocations(member()), 'ttl=600 key=fav-locs'],
  ['GET /olo/users/savedproducts', (o) => o.getSavedProducts(member()), 'ttl=600 key=savedproducts'],
  ['DELETE /olo/users/savedproducts/2', (o) => o.deleteSavedProduct(member(), 2), 'clear=savedproducts'],
])('%s', async (sent, call, marks, body = null) => {
  const { platform, ordering } = start();
  // Only the request is tested. Some methods reject the empty response.
  await call(ordering).catch(() => undefined);
  expect(platform.sent).toEqual([{ line: sent, marks, body }]);
});

test.each<[string, Call]>([
  ['GET /restaurants/42/menu?gorvel=add-restaurant-to-menu', (o) => o.menu(42)],
  ['POST /baskets/createfromfave?authtoken=tok', (o) => o.createBasketFromOrder(favorite, member())],
  ['GET /baskets/b-1/loyaltyschemes?authtoken=tok', (o) => o.loyaltySchemes(member(), basket)],
  ['POST /baskets/b-1/submit', (o) => o.submitBasket(basket, {})],
  ['GET /orders/7?authToken=tok', (o) => o.order(order, member())],
  ['GET /users/tok2/recentorders?authToken=tok2', (o) => o.recent('tok2')],
  ['GET /users/tok/savedproducts', (o) => o.getSavedProducts(member())],
])('on the older platform: %s', async (sent, call) => {
  const { platform, ordering } = start({ supportsAPIv5: false });
  await call(ordering).catch(() => undefined);
  expect(platform.lines).toEqual([sent]);
});

test('sends a wallet payment directly, and a card through the card proxy', async () => {
  const { platform, ordering } = start({ olopay: true });
  await ordering.submitBasket(basket, { billingmethod: 'digitalwallet' });
  await ordering.submitBasket(basket, { billingmethod: 'creditcard' });
  expect(platform.lines).toEqual(['POST /olo/baskets/b-1/submit', 'POST /pci/submit/b-1']);
});

test('sends no request for an impossible operation', async () => {
  const { platform, ordering } = start();
  await expect(ordering.transfer(basket, null)).rejects.toThrow("new location isn't set");
  await expect(ordering.createBasketFromOrder(favorite, null)).rejects.toHaveProperty('error');
  expect(await ordering.recent(null)).toEqual([]);
  expect(platform.sent).toEqual([]);
});

test('returns whether an order was released', async () => {
  const answer = { order: { id: '7' }, success: false, message: 'Cancelled' };
  const { ordering } = start({}, { 'POST /olo/orders/byid/7': answer });
  expect(await ordering.submitManulFire('7')).toMatchObject({ id: '7', success: false, error: 'Cancelled' });
});

test.each<[string, FakeAnswer, string]>([
  ['is still open', {}, 'false'],
  ['has expired', 404, 'false'],
  ['can’t be read', 503, 'unknown'],
  ['is behind a bot check', 403, 'unknown'],
  ['is behind a rate limit', 429, 'unknown'],
])('whether a basket was ordered, if it %s', async (_case, answer, expected) => {
  const { ordering } = start({}, { 'GET /olo/baskets/b-1': answer });
  expect(await ordering.isSubmitted('b-1').then(String, () => 'unknown')).toBe(expected);
});

test('a deleted card isn’t in the next list, and identical reads still share one request', async () => {
  const { platform, ordering } = start({}, { 'GET /': { billingaccounts: [{ accountid: 'a' }] } });
  await Promise.all([ordering.billingAccounts(member()), ordering.billingAccounts(member())]);
  await ordering.deleteBillingAccount(member(), 'a');
  platform.answers = { 'GET /': { billingaccounts: [] } };
  expect(await ordering.billingAccounts(member())).toEqual([]);
  expect(platform.lines.map((sent) => sent.split(' ')[0])).toEqual(['GET', 'DELETE', 'GET']);
});

test('leaves out a favorite whose restaurant is missing', async () => {
  const favelocations = [{ restaurant: null }, { restaurant: { id: 101 } }];
  const { ordering } = start({}, { 'GET /': { favelocations } });
  expect(await ordering.favoriteLocations(member())).toMatchObject([{ id: 101 }]);
});
