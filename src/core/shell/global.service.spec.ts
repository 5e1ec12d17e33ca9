/*
 * Checks two tasks of `GlobalService`: the text for when the food is ready, and the facade calls
 * that start an order. `setUp` gives the service the real store and English texts, but a fake
 * facade. For orders, `begin` records the facade calls as texts, which the tests compare by
 * position. A fake call changes no state by itself, so where a new basket or menu matters, the
 * test's `effects` dispatch it to the store.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { DefaultTranslations } from '../i18n/default-translations';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Basket } from '../models/basket.model';
import { DeliveryAddress } from '../models/delivery.model';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { rootReducers } from '../state/root.reducers';
import { storeConfig } from '../state/store-config';
import { GlobalService } from './global.service';

/**
 * `CoreEnvironment` is one shared object, so `setUp` writes these values again to undo what an
 * earlier row has changed.
 */
const PRODUCTION = {
  showTimeReadyRange: true,
  orderWindow: { lower: 0, upper: 5 },
  emptyBasketLeadTime: { lower: 10, upper: 15 },
  offsetOrderTime: false,
  orderTimeOffsetMinutes: 20,
};

function setUp(actions: object = {}) {
  Object.assign(CoreEnvironment, PRODUCTION);
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers, storeConfig),
      provideTranslateService({ lang: 'en' }),
      { provide: AppStateActions, useValue: actions },
    ],
  });
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  return { translate, service: TestBed.inject(GlobalService) };
}

const line = { id: 1, name: 'Fries', quantity: 1 };
const shop = new Restaurant({ id: 1, utcoffset: -5 });

describe('the time when the food is ready', () => {
  const basket = (data: object) =>
    new Basket({ restaurant: shop, products: [line], timemode: 'asap', leadtimeestimateminutes: 12, ...data });
  const order = (data: object) => new Order({ restaurant: shop, timeplaced: '20261221 12:00', ...data });
  const wanted = { timemode: 'advance', deliverymode: 'pickup' };

  // With an estimate of 12 minutes and `orderWindow` 0 to 5, the text is 12 - 17. An empty basket
  // is expected at 12 + 10 to 12 + 15, so 22 - 27. The delayed order shows 20 - 25, which is
  // `orderTimeOffsetMinutes` plus the window, not the 7 minutes up to its `readytime`. Fixed times
  // are expected on the next quarter hour: 17:05 becomes 5:15PM, 9:00 stays, and 23:50 on December
  // 22 becomes midnight of the 23rd, which is neither today nor tomorrow.
  test.each([
    ['ASAP', basket({ deliverymode: 'pickup' }), {}, 'ASAP', '12 - 17 minutes'],
    ['ASAP at the curb', basket({ deliverymode: 'curbside' }), {}, '', '12 - 17 minutes'],
    ['empty', basket({ deliverymode: 'pickup', products: [] }), {}, 'ASAP', '22 - 27 minutes'],
    [
      'an order that the restaurant delays',
      order({ timemode: 'asap', deliverymode: 'dispatch', readytime: '20261221 12:07' }),
      { offsetOrderTime: true },
      'ASAP',
      '20 - 25 minutes',
    ],
    ['today', basket({ ...wanted, timewanted: '20261221 17:05' }), {}, 'Pickup Time', 'Today at 5:15PM'],
    ['tomorrow', order({ ...wanted, readytime: '20261222 09:00' }), {}, 'Pickup Time', 'Tomorrow at 9:00AM'],
    [
      'past midnight by the rounding',
      basket({ timemode: 'advance', deliverymode: 'dispatch', timewanted: '20261222 23:50' }),
      {},
      'Delivery Time',
      'Wednesday, December 23 at 12:00AM',
    ],
    [
      'ASAP without a range',
      basket({ deliverymode: 'pickup', readytime: '20261221 12:30', earliestreadytime: '20261221 12:30' }),
      { showTimeReadyRange: false },
      'Pickup Time',
      'Today at 12:30PM',
    ],
  ])('%s', (_, item, settings, label, time) => {
    // This is 12:00 at the shop, whose offset is -5 hours, and so also the moment when the orders
    // are placed.
    vi.useFakeTimers({ now: new Date('2026-12-21T17:00:00Z') });
    const { service, translate } = setUp();
    // Must follow `setUp`, which would overwrite the row's settings.
    Object.assign(CoreEnvironment, settings);
    expect(service.getWaitTimeLabel(translate, item, true)).toEqual([label, time]);
  });

  test('as one text', () => {
    const { service, translate } = setUp();
    expect(service.getWaitTimeLabel(translate, basket({ deliverymode: 'pickup' }))).toBe('ASAP (12 - 17 minutes.)');
  });
});

describe('starting an order', () => {
  /** Starts an order, and returns the calls of the facade. Each call runs the function of its name in `effects`. */
  async function begin(
    location: Partial<Restaurant>,
    basketData?: object | null,
    { address, slug, effects = {} }: { address?: boolean; slug?: string; effects?: Record<string, () => unknown> } = {},
  ) {
    const asked: string[] = [];
    // An alert's config becomes its title and description, so that it isn't dropped with the other
    // objects below.
    const plain = (arg: unknown) => (arg instanceof AlertModalConfig ? `${arg.title} ${arg.description}` : arg);
    // A proxy answers to every method name, so a call that a test doesn't expect is recorded too,
    // instead of failing.
    const actions = new Proxy(
      {},
      {
        get:
          (_, name: string) =>
          (...args: unknown[]) => {
            // Only text arguments are kept, so an entry reads like "transferBasket pickup".
            asked.push([name, ...args.map(plain).filter((arg) => typeof arg === 'string')].join(' '));
            const result = effects[name]?.();
            // Names that start with `is` or `openModal` return the plain result, because a promise
            // would count as true in a condition. The others return a promise, which rejects if
            // the effect's does.
            return /^(is|openModal)/.test(name) ? result : Promise.resolve(result);
          },
      },
    );
    const { service } = setUp(actions);
    const restaurant = new Restaurant({ id: 1, storename: 'Main Street', ...location });
    // Basket and restaurant share the ID 1, so they are at the same place unless a row sets
    // `vendorid` to 2.
    const basket = basketData && new Basket({ vendorid: 1, timemode: 'asap', products: [line], ...basketData });
    const to = address ? new DeliveryAddress({ streetaddress: '1 Oak Ave' }) : null;
    await service.beginOrder(restaurant, { address: to, basket, slug });
    // Left out so that the positions which the tests compare don't depend on these calls.
    return asked.filter((name) => !/clearErrors|isBasketUnsure|openModalWithErrors/.test(name));
  }

  const pickup = { deliverymode: 'pickup' };
  const curbside = { deliverymode: 'curbside' };
  const delivery = { deliverymode: 'delivery' };
  const curbsideOnly = { supportscurbside: true };
  const elsewhere = { vendorid: 2 };

  // Only the first remaining call is compared. With pickup and curbside on offer, a curbside
  // basket changes to pickup at the same place, but stays curbside when it moves. If the
  // restaurant doesn't offer the basket's mode, the basket gets one that it does offer. An empty
  // basket isn't transferred: a new one is created.
  test.each([
    ['same place, pickup wins over curbside', { canpickup: true, supportscurbside: true }, curbside, {}, 'makePickup'],
    ['same place without pickup', { supportscurbside: true }, pickup, {}, 'makeCurbside'],
    ['same place, drive-thru alone', { supportsdrivethru: true }, pickup, {}, 'setDeliveryMode drivethru'],
    ['same place, delivery alone', { supportsdispatch: true }, delivery, {}, 'setDeliveryMode dispatch'],
    ['same place, own delivery', { candeliver: true }, pickup, { address: true }, 'makeDelivery'],
    ['same place, outside delivery', { supportsdispatch: true }, pickup, { address: true }, 'makeDispatch'],
    [
      'elsewhere, as before',
      { canpickup: true, supportscurbside: true },
      { ...curbside, ...elsewhere },
      {},
      'transferBasket curbside',
    ],
    ['elsewhere without curbside', { canpickup: true }, { ...curbside, ...elsewhere }, {}, 'transferBasket pickup'],
    ['elsewhere, no longer delivered', curbsideOnly, { ...delivery, ...elsewhere }, {}, 'transferBasket curbside'],
    ['same place, no longer delivered', curbsideOnly, delivery, {}, 'makeCurbside'],
    ['elsewhere, delivered', { candeliver: true }, elsewhere, { address: true }, 'transferBasket delivery'],
    ['no basket', { canpickup: true }, null, {}, 'createBasket'],
    [
      'an empty one elsewhere',
      { supportsdispatch: true },
      { ...elsewhere, products: [] },
      { address: true },
      'createBasket dispatch',
    ],
  ])('%s', async (_, location, basket, options, first) => {
    expect((await begin(location, basket, options))[0]).toBe(first);
  });

  test('changes a scheduled basket to ASAP if possible, and continues after a refusal', async () => {
    // The first question whether the restaurant is open gets the answer true, whatever its hours
    // and the clock.
    vi.spyOn(Restaurant.prototype, 'isOpenForBusiness').mockReturnValueOnce(true);
    const effects = { setAsap: () => Promise.reject(new Error('closed')) };
    const asked = await begin({ canpickup: true }, { ...elsewhere, timemode: 'advance' }, { effects });
    expect(asked).toEqual(['transferBasket pickup', 'setAsap']);
  });

  test('reports that the wanted time was lost', async () => {
    const moved = new Basket({ vendorid: 1, timemode: 'asap', products: [line] });
    // Puts the moved basket into the store, which is ASAP and no longer has the wanted 15:00.
    const effects = { getBasket: () => TestBed.inject(Store).dispatch({ type: Type.SET_BASKET, payload: moved }) };
    const later = { ...elsewhere, restaurant: shop, timemode: 'advance', timewanted: '20261221 15:00' };
    const asked = await begin({ canpickup: true }, later, { effects });
    expect(asked.at(-1)).toMatch(/^appendError .*3:00 PM.* as soon as possible/);
  });

  test('reports items that weren’t transferred, and an emptied basket', async () => {
    // Causes both reports at once: the pie is named as not transferred, and the fries of the old
    // basket are missing from the new one.
    const left = new Basket({ vendorid: 1, products: [], itemsnottransferred: ['Pie'] });
    const effects = {
      transferBasket: () => TestBed.inject(Store).dispatch({ type: Type.BASKET_TRANSFER, payload: left }),
    };
    const asked = await begin({ canpickup: true }, elsewhere, { effects });
    expect(asked[2]).toMatch(/^appendError .*at Main Street .*: Pie$/);
    expect(asked.at(-1)).toMatch(/^openAlertModal Heads Up .*from your basket: Fries$/);
  });

  test('rejects if the transfer fails', async () => {
    // Unlike a refused `setAsap`, a failed transfer must reach the caller.
    const effects = { transferBasket: () => Promise.reject(new Error('No.')) };
    await expect(begin({ canpickup: true }, elsewhere, { effects })).rejects.toThrow('No.');
  });

  test.each([
    ['classic-burger', 'setProductRedirect'],
    ['burgers', 'setCategoryRedirect'],
    ['sushi', undefined],
  ])('makes the menu page open "%s"', async (slug, redirect) => {
    const products = [{ id: 5, name: 'Classic Burger', slug: 'classic-burger' }];
    // The category is given no slug here, so "burgers" has to match by way of its name.
    const menu = new Menu({ id: 1, categories: [{ id: 3, name: 'Burgers', products }] });
    // The menu enters the store while the basket is created, so it is there when the slug is
    // looked up.
    const effects = { createBasket: () => TestBed.inject(Store).dispatch({ type: Type.SET_MENU, payload: menu }) };
    expect((await begin({ canpickup: true }, null, { slug, effects }))[1]).toBe(redirect);
  });
});
