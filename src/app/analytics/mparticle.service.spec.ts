/*
 * Tests the customer-data service against a simulated bridge that records every call, and tests
 * the record functions directly. State changes are dispatched through the facade, so the tests
 * cover how the service reacts to loaded favourites and to members who come and go. The order of
 * steps matters: the key, the stored mark and sometimes the member must be in place before `open`
 * creates the service, because its constructor already acts on them.
 */
import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../../core/facade/facade-fixture';
import { HandoffMode } from '../../core/models/basket-mode';
import { Basket } from '../../core/models/basket.model';
import { FavoriteOrder } from '../../core/models/favorite-order.model';
import { Order } from '../../core/models/order.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { MParticleBridge } from '../../core/native/mparticle-bridge.adapter';
import { Environment } from '../settings/environment';
import { productData, purchaseRecord } from './mparticle-records';
import { MParticleService } from './mparticle.service';

const store = (extref: string, dma_code?: string) =>
  new Restaurant({
    extref,
    streetaddress: '1 Elm St',
    city: 'Dayton',
    state: 'OH',
    zip: '45402',
    gorvel: { dma_code },
  });
const order = (name: string, ...products: string[]) =>
  new FavoriteOrder({ name, products: products.map((product) => ({ name: product })) as never });

/** Simulates the bridge. `open` creates the service, `told` lists its calls, and `answer` returns their results. */
function setUp({ key = 'k', answer = async (): Promise<unknown> => ({ value: 'mp1' }) } = {}) {
  // Must be set before `open`, because the service copies the key when it is created.
  Environment.mParticleKeyWeb = key;
  const told: [string, unknown][] = [];
  const call = (name: string, given: unknown) => {
    // Records the call before answering, so calls that fail or never finish are listed too.
    told.push([name, given]);
    return answer();
  };
  TestBed.configureTestingModule({ providers: [{ provide: MParticleBridge, useValue: { call } }] });
  const { dispatch } = facadeWith();
  return { dispatch, told, open: () => TestBed.inject(MParticleService) };
}

test('reports all favourites, and none before they are loaded', async () => {
  const { dispatch, told, open } = setUp();
  const service = open();
  await service.sendFavoriteOrderToMP(order('Lunch', 'Fries'), true, 'Lunch');
  await service.sendFavoriteLocationToMP(store('7'), true);
  // The lists are still `undefined` here. Sending now would replace the service's list with the
  // single new favourite.
  expect(told).toEqual([]);

  dispatch('FAVORITE_ORDERS', [order('Lunch', 'Fries'), order('Party', 'Fries', 'Salad')]);
  dispatch('USER_FAVORITE_LOCATIONS', [store('7', '542')]);
  // The entry takes its name from the third argument, not from the order. `Lunch|Fries` is already
  // in the state, so it isn't added a second time.
  await service.sendFavoriteOrderToMP(order('', 'Fries'), true, 'Lunch');
  // Store 8 isn't in the state yet, so it is appended to the known stores. The removal on the next
  // line sends the state's list unchanged, which holds only store 7.
  await service.sendFavoriteLocationToMP(store('8'), true);
  await service.sendFavoriteLocationToMP(store('8'), false);
  const [seven, eight] = ['7|1 Elm St Dayton,OH 45402|542', '8|1 Elm St Dayton,OH 45402|'];
  // Each update makes two calls: the list itself, then an event with the same entries joined by
  // commas.
  const list = (attributeName: string, ...attributeValues: string[]) => [
    ['setUserAttributeList', { attributeName, attributeValues }],
    [
      'logMParticleEvent',
      { eventName: 'Update User', eventType: 8, eventProperties: { [attributeName]: attributeValues.join(',') } },
    ],
  ];
  expect(told).toEqual([
    ...list('favorite_order_array', 'Lunch|Fries', 'Party|Fries,Salad'),
    ...list('favorite_store_array', seven, eight),
    ...list('favorite_store_array', seven),
  ]);
});

test('signs the member out of the service, even if the session ended while the app was closed', () => {
  const { dispatch, told, open } = setUp();
  // Stands for a mark left by an earlier run of the app, in which a member was signed in.
  localStorage.setItem('mParticleKnowsMember', 'yes');
  open();
  // No member is signed in at the start, so the constructor finds the mark and signs the former
  // member out.
  expect(told).toHaveLength(1);
  dispatch('AUTHENTICATE', member());
  // A sign-in only stores the mark and makes no call to the bridge.
  expect(told).toHaveLength(1);
  dispatch('AUTHENTICATE', null);
  // The repeated `null` must not cause a third call: the service reacts only to changes between
  // member and guest, and the first sign-out has already removed the mark.
  dispatch('AUTHENTICATE', null);
  expect(told.map(([name]) => name)).toEqual(['logoutMParticleUser', 'logoutMParticleUser']);
});

test('a sign-in continues without the id if the service fails or doesn’t respond', async () => {
  vi.useFakeTimers();
  let answer = (): Promise<unknown> => Promise.resolve({ value: 'mp1' });
  // The extra arrow function reads `answer` at each call, so the assignments below change what the
  // same service receives.
  const service = setUp({ answer: () => answer() }).open();
  expect(await service.loginMParticleUser('ann@example.com')).toBe('mp1');
  answer = () => Promise.reject(new Error('offline'));
  expect(await service.loginMParticleUser('ann@example.com')).toBeUndefined();
  // This promise never settles, so only the time limit can end the sign-in.
  answer = () => new Promise(() => undefined);
  const id = service.loginMParticleUser('ann@example.com');
  // Matches the service's limit of 3000 ms. The clock may advance only after the call above has
  // started its timer, and the result is awaited last.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await id).toBeUndefined();
});

test('sends no reports without a key', async () => {
  const { dispatch, told, open } = setUp({ key: '' });
  // The member is signed in before the service exists, so both the start and the later sign-out
  // are covered. Without a key, the constructor doesn't watch the member at all.
  dispatch('AUTHENTICATE', member());
  const service = open();
  await service.mParticleInit();
  service.logMParticlePageView('Menu');
  // Awaiting this also shows that a report without a key still resolves, so callers can't hang on
  // it.
  await service.submitPurchaseEvent([], {}, { Id: '1', Revenue: 1, Tax: 0 });
  dispatch('AUTHENTICATE', null);
  expect(told).toEqual([]);
});

test('a purchase report contains the products, the delivery address and the reward', () => {
  const line = { name: 'Fries', costperproduct: 2.5, quantity: 2, totalcost: 5 };
  const reward = { rewardid: 33, label: 'Free Fries', value: 2.5 };
  const basket = new Basket({ id: 'b1', products: [line], appliedrewards: [reward], coupon: { description: 'Ten' } });
  const deliveryaddress = { streetaddress: '12 Oak Ave', city: 'Dayton', state: 'OH', zipcode: '45402' };
  const placed = { orderref: 'r1', oloid: '9001', total: 6.2, salestax: 0.4, deliveryaddress };
  // Builds the same order with a different mode each time, so a difference between two records can
  // come only from the mode.
  const recordOf = (deliverymode: HandoffMode) =>
    purchaseRecord({ basket, orderResponse: new Order({ ...placed, deliverymode }) }, store('7'), true);

  const { products, attributes, purchase } = recordOf('dispatch');
  // The cost is 2.5 for one piece, although the line's total is 5. The attributes are an empty
  // string, because this basket line comes without menu metadata.
  expect(products).toEqual([{ name: 'Fries', sku: 'Fries', cost: 2.5, quantity: 2, attributes: '' }]);
  expect(purchase).toEqual({ Id: 'r1', Revenue: 6.2, Tax: 0.4 });
  expect(attributes).toMatchObject({
    delivery_method: 'dispatch',
    delivery_street_address: '12 Oak Ave',
    delivery_zipcode: '45402',
    coupon_description: 'Ten',
    location: '7|1 Elm St Dayton,OH 45402|',
    is_reorder: 'YES',
    basket_id: 'b1',
    redeemable_name: 'Free Fries',
  });
  // The address isn't reported if the guest picks up the food.
  expect(recordOf('pickup').attributes).toMatchObject({ delivery_street_address: '', delivery_zipcode: '' });
});

test('a product’s `metadata` becomes its attributes, and the last value of a key counts', () => {
  const notes = (...metadata: [string, string][]) => ({ metadata: metadata.map(([key, value]) => ({ key, value })) });
  const piece = { name: 'Fries', cost: 2.5, quantity: 1 };
  const attributes = (product?: object) => productData(piece, product as never).attributes;
  expect(attributes(notes(['spicy', 'no'], ['spicy', 'yes']))).toEqual({ spicy: 'yes' });
  // An empty list and a missing product give the same empty string.
  expect([attributes(notes()), attributes()]).toEqual(['', '']);
});
