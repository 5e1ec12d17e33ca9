/*
 * Runs the analytics against a real store and router, and compares what reaches the tag manager's
 * `dataLayer` or the Firebase stub with the expected records. Each test calls `start`, which opens
 * pages, fills the basket and only then starts the analytics, so events from before the start
 * count too. The tests then raise events through `report`, or call the analytics directly, and
 * read the result with `last` or `heard`. The restaurant, basket and expected records at the top
 * are shared, and their numbers depend on each other: changing a price or the tip changes several
 * expectations.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { TrackingEventService } from '../../core/analytics/tracking-event.service';
import { OloOrderingService } from '../../core/api/olo-ordering.service';
import { Basket } from '../../core/models/basket.model';
import { findProductByProperty } from '../../core/models/menu-lookups';
import { OrderOrigin } from '../../core/models/order-origin';
import { Order } from '../../core/models/order.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { User } from '../../core/models/user.model';
import { FirebaseAnalytics } from '../../core/native/firebase-analytics.adapter';
import { Settings } from '../../core/settings/settings';
import { FreshStartService } from '../../core/shell/fresh-start';
import { AddMethod } from '../../core/state/add-method';
import { dispatcher } from '../../core/state/dispatcher';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import {
  AccountLoginEvent,
  AddedToBasketEvent,
  CheckoutConversionEvent,
  PageViewedEvent,
  ProductImpressionEvent,
  StartOrderEvent,
} from '../../core/state/event.models';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { rememberedOrder } from '../../core/state/remembered-order';
import { rootReducers } from '../../core/state/root.reducers';
import { storeConfig } from '../../core/state/store-config';
import { TemplateService } from '../../core/util/template.service';
import { Environment, changeSettings } from '../settings/environment';
import { CustomAnalyticsService } from './custom-analytics.service';

/**
 * The two ids differ on purpose: a purchase reports `101` as the store, a payment reports `OH-1`.
 * The brackets in "Burgers (New)" show which reports clean up names, and the hidden category
 * supplies a product that purchases list but additions to the basket leave out.
 */
const restaurant = new Restaurant({
  id: 101,
  extref: 'OH-1',
  name: 'Main Street',
  utcoffset: -5,
  menu: {
    categories: [
      { name: 'Burgers (New)', products: [{ id: 7, chainproductid: 70, name: 'Maple Burger', cost: 8.1 }] },
      {
        name: 'Extras',
        metadata: [{ key: 'display', value: 'hidden' }],
        products: [{ id: 8, chainproductid: 80, name: 'Cutlery', cost: 0 }],
      },
    ],
  },
});
const productOf = (name: string) => findProductByProperty('name', name, restaurant.menu)!;
/**
 * The name must exist in the menu, because the product's id is read without a check. `data` is
 * spread last, so it could replace the other fields. Both lines of the basket get the id 1.
 */
const line = (name: string, data: object) => {
  const categoryProduct = productOf(name);
  return { id: 1, productId: categoryProduct.id, name, categoryProduct, ...data };
};
/**
 * The amounts fit together: 3 burgers at 8.1 make the subtotal of 24.3, and the tip of 3.65 is
 * 15.02 % of it, which is reported as "15%". The burger has a choice and is reported as
 * "Modified"; the cutlery has none and is reported as "Base".
 */
const basket = new Basket({
  id: 'b1',
  vendorid: 101,
  restaurant,
  deliverymode: 'curbside',
  timemode: 'asap',
  products: [
    line('Maple Burger', { quantity: 3, costperproduct: 8.1, totalcost: 24.3, choices: [{ choiceid: 5 }] }),
    line('Cutlery', { quantity: 1, costperproduct: 0, totalcost: 0 }),
  ],
  subtotal: 24.3,
  tip: 3.65,
  totalfees: 1,
  discount: 2,
  appliedrewards: [{ rewardid: 33, label: 'Free Fries' }],
});

/** Opens `pages`, then starts the analytics like the app. `heard` returns the tag manager's records. */
async function start(settings: Settings = {}, pages: Record<string, string> = { '/menu': 'Menu' }) {
  // The current settings are the base, so a changed one stays for later tests. The platform and
  // the containers are therefore set anew each time, before `settings` can override them.
  changeSettings({ ...Environment, isMobileApp: false, tagManagerIds: ['GTM-1'], ...settings });
  const page = window as { dataLayer?: object[] };
  // A new array for each start keeps the records of the previous test out.
  page.dataLayer = [];
  const begun = new Subject<void>();
  const log = vi.fn(async () => undefined);
  const firebase = { enable: async () => undefined, setUser: async () => undefined, log };
  // The script loader does nothing, so no real tag manager runs and adds records of its own.
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers, storeConfig),
      provideTranslateService(),
      provideRouter([{ path: '**', children: [] }]),
      { provide: OloOrderingService, useValue: {} },
      { provide: TemplateService, useValue: { scripts: {}, loadScript: async () => undefined } },
      { provide: FirebaseAnalytics, useValue: firebase },
      { provide: FreshStartService, useValue: { begun } },
    ],
  });
  const analytics = TestBed.inject(CustomAnalyticsService);
  const router = TestBed.inject(Router);
  const go = (url: string) => router.navigateByUrl(url);
  const report = TestBed.inject(EventStateActions);
  const view = (title: string) => report.pageViewed(new PageViewedEvent({ url: router.url, title }));
  const dispatch = TestBed.runInInjectionContext(dispatcher);
  // The views are raised before the analytics starts, one after the other, so that each belongs to
  // the URL that is open at that moment.
  for (const [url, title] of Object.entries(pages)) {
    await go(url);
    view(title);
  }
  dispatch('SET_BASKET', basket);
  await TestBed.inject(TrackingEventService).init([analytics]);
  // Reads the property at each call, so the result is right even if the array has been replaced in
  // the meantime.
  const heard = () => page.dataLayer! as Record<string, unknown>[];
  return {
    analytics,
    report,
    view,
    dispatch,
    go,
    log,
    heard,
    last: () => heard().at(-1),
    nextGuest: () => begun.next(),
  };
}

/**
 * The event's own `products` are empty; the expected items come from the order inside
 * `lastSessionOrder`, which also carries the basket and restaurant as they were when ordering.
 */
const purchase = () =>
  new CheckoutConversionEvent({
    location: restaurant,
    paymentType: 'Visa',
    products: [],
    lastSessionOrder: rememberedOrder(
      basket,
      restaurant,
      {},
      new Order({ oloid: '9001', products: basket.products, salestax: 1.7, customerhandoffcharge: 0 }),
    ),
  });

/**
 * The part of a purchase that is the same on both platforms. `MONEY` is kept apart because the web
 * nests it under `ecommerce`, while the phone app merges it into this level.
 */
const PURCHASE = {
  order_mode: 'curbside',
  order_time: 'asap',
  store_name: 'Main Street',
  store_id: '101',
  basket_id: 'b1',
  tip: 3.65,
  tip_option: '15%',
  fees: 1,
  discount_amount: 2,
  discount_type: 'rewards',
  discount_name: 'Free Fries',
  discount_id: 33,
};
/**
 * The value is the subtotal, without tip, fees and tax. The coupon is the id of the applied
 * reward, and the transaction id is the order's `oloid` with a "T" in front.
 */
const MONEY = {
  currency: 'USD',
  payment_type: 'Visa',
  coupon: 33,
  value: 24.3,
  tax: 1.7,
  shipping: 0,
  transaction_id: 'T9001',
  items: [
    {
      item_brand: "Mapley's",
      item_category: 'Burgers New',
      item_id: '70',
      item_name: 'Maple Burger',
      price: 8.1,
      quantity: 3,
      affiliation: '101',
      item_variant: 'Modified',
    },
    expect.objectContaining({ item_name: 'Cutlery', item_variant: 'Base' }),
  ],
};

test('a purchase reports the order that was sent, not the current basket', async () => {
  const { report, dispatch, last } = await start();
  // Differs from the ordered basket in id, restaurant and tip, so any value read from the store
  // would show up in the comparison.
  dispatch('SET_BASKET', new Basket({ id: 'b2', vendorid: 102, tip: 9, products: [] }));
  report.checkout(purchase());
  expect(last()).toEqual({ event: 'purchase', ...PURCHASE, ecommerce: MONEY });
});

test('the phone app sends the same to Firebase, without a separate block for prices', async () => {
  const { report, log } = await start({ isMobileApp: true });
  // Compares the whole list of calls, so setting the basket must not have logged anything either.
  expect(log.mock.calls).toEqual([['screen_view', { screen_name: 'Menu' }]]);
  report.checkout(purchase());
  expect(log).toHaveBeenLastCalledWith('purchase', { ...PURCHASE, ...MONEY });
});

test('without a container nothing is reported', async () => {
  const { analytics, report, heard } = await start({ tagManagerIds: [] });
  report.checkout(purchase());
  analytics.addPaymentInfo(purchase());
  // Also covers the page view from `start`, not just the two calls above.
  expect(heard()).toEqual([]);
});

// Unlike a purchase, this splits the order mode into `order_type` and `order_type_handoff`, takes
// the store's `extref` as its id, and keeps the brackets in the category.
test('a payment is reported with the names that the brand uses', async () => {
  const { analytics, last } = await start();
  analytics.addPaymentInfo(purchase());
  expect(last()).toEqual({
    event: 'add_payment_info',
    order_type: 'pickup',
    order_type_handoff: 'curbside',
    order_time: 'asap',
    store_name: 'Main Street',
    store_id: 'OH-1',
    basket_id: 'b1',
    discount_type: 'rewards',
    discount_name: 'Free Fries',
    discount_id: 33,
    ecommerce: {
      payment_type: 'Visa',
      coupon: 33,
      currency: 'USD',
      value: 24.3,
      items: [expect.objectContaining({ item_category: 'Burgers (New)' }), expect.anything()],
    },
  });
});

test('each page view is reported once, with its own URL and without secrets', async () => {
  const bag = '/order/my-bag?code=s3cret&id_token=t0ken&item=4#access_token=t0ken';
  const { view, heard, go } = await start({}, { '/menu': 'Menu', '/menu/burgers': 'Burgers' });
  // The URL hasn't changed since the last view, so this one is dropped despite its new title.
  view('Burgers, once more');
  await go(bag);
  view('Bag');
  // Leaving the bag makes the next visit a new view, although no view is reported for the page in
  // between.
  await go('/a-page-without-a-report');
  await go(bag);
  view('Bag again');
  const pages = heard().filter(({ event }) => event === 'page_view');
  expect(pages.map(({ page_title, page_location }) => [page_title, page_location])).toEqual([
    ['Menu', `${location.origin}/menu`],
    ['Burgers', `${location.origin}/menu/burgers`],
    ['Bag', `${location.origin}/order/my-bag?item=4`],
    ['Bag again', `${location.origin}/order/my-bag?item=4`],
  ]);
});

test('a kiosk keeps no reports of earlier guests', async () => {
  const { heard, nextGuest } = await start();
  // Makes sure that there is something to delete; otherwise the last check would pass without any
  // effect of `nextGuest`.
  expect(heard()).not.toEqual([]);
  nextGuest();
  expect(heard()).toEqual([]);
});

test('an added product is reported with its origin, and a tapped suggestion counts for one product', async () => {
  const { report, last, go } = await start();
  const local = TestBed.inject(LocalAppStateActions);
  const add = (names: string[], addMethod?: AddMethod) => {
    const lines = names.map((name) => basket.products.find((product) => product.name === name)!);
    report.addedToBasket(
      lines.map(
        (basketProduct) =>
          new AddedToBasketEvent({ basketProduct, categoryProduct: basketProduct.categoryProduct, addMethod }),
      ),
    );
    // This is the method of the latest record, whatever its event. If an addition isn't reported,
    // it belongs to an earlier record.
    return last()!['add_method'];
  };
  expect(add(['Maple Burger'])).toBe('quick-add');
  local.setOrderMethodType(AddMethod.CROSS_SELL);
  // The stored method applies to one addition: the first call uses it up, and the second falls
  // back to "quick-add".
  expect([add(['Maple Burger']), add(['Maple Burger'])]).toEqual(['cross-sell', 'quick-add']);
  expect(add(['Maple Burger'], AddMethod.CART)).toBe('cart');
  // On a product's own page, an addition without a given method counts as "pdp".
  await go('/location/main-street/menu/burgers/maple-burger');
  expect(add(['Maple Burger', 'Cutlery'])).toBe('pdp');
  // `toMatchObject` compares the length of arrays, so the cutlery must be missing from the items.
  expect(last()!['ecommerce']).toMatchObject({ value: 24.3, items: [{ item_name: 'Maple Burger' }] });

  const before = last();
  add(['Cutlery']);
  // Compares by identity: the last record is still the same object, so the cutlery alone led to no
  // new one.
  expect(last()).toBe(before);
});

test('a repeated order is reported with its products', async () => {
  const { report, heard } = await start();
  report.startOrder(new StartOrderEvent({ order: basket, origin: OrderOrigin.REORDER }));
  expect(heard().slice(-2)).toMatchObject([
    { event: 'order_start', basket_origin: 'reorder', basket_id: 'b1' },
    { event: 'add_to_cart', add_method: 'reorder', ecommerce: { items: [{ item_id: '70', quantity: 3 }] } },
  ]);
});

test('lists of the menu and lists of suggestions are reported by different names', async () => {
  const { report, last } = await start();
  const categoryProduct = productOf('Maple Burger');
  const show = (list: string) => {
    report.productImpression([new ProductImpressionEvent({ categoryProduct, list, position: 0 })]);
    return last();
  };
  // A category gets a prefix and loses its brackets, and the position 0 becomes the index 1.
  expect(show('Burgers (New)')).toMatchObject({
    event: 'view_item_list',
    item_list_name: 'Product List - Burgers New',
    ecommerce: { items: [{ item_list_name: 'Product List - Burgers New', index: 1, price: 8.1 }] },
  });
  expect(show(ProductImpressionEvent.RECOMMENDED)).toMatchObject({ item_list_name: 'Cart Recommended Additions' });
});

test('a sign-in is reported once, and again after the sign-out', async () => {
  const { report, dispatch, heard, go } = await start();
  const signIn = () => report.accountLogin(new AccountLoginEvent({ type: 'email', success: true }));
  const logins = () => heard().filter(({ event }) => event === 'login');
  signIn();
  // While the store has no member, a sign-in leaves no record.
  expect(logins()).toEqual([]);

  dispatch('AUTHENTICATE', new User({ userId: 'u1' }));
  await go('/account/signup');
  signIn();
  await go('/account');
  signIn();
  signIn();
  // The calls so far, on the sign-up page and on the account page, add up to a single record.
  expect(logins()).toEqual([{ event: 'login', method: 'email', user_id: 'u1' }]);

  dispatch('AUTHENTICATE', null);
  dispatch('AUTHENTICATE', new User({ userId: 'u2' }));
  signIn();
  expect(logins()).toHaveLength(2);
  // Records without an event carry the member's id. The first `null` comes from the start as a
  // guest, the second from the sign-out.
  expect(heard().filter((entry) => !entry['event'])).toEqual([null, 'u1', null, 'u2'].map((user_id) => ({ user_id })));
});

test('a failed sign-up is reported with the reason, but without secrets', async () => {
  const { analytics, last } = await start();
  analytics.signUpFailed({ num: 5, password: 's3cret', url: 'https://api.example.com/users/t0ken?x=1' }, 'Submit Form');
  // The number stays, the password is masked, and the URL loses its host, its query and its last
  // segment. As this is a string, the order of the keys matters.
  const error_message = '{"num":5,"password":"***","url":"/users/***"}';
  expect(last()).toEqual({ event: 'signup_error', error_message, step_name: 'Submit Form' });
});

// For an item, the open URL decides: the first row passes "menu page" but is reported for the
// basket. For a location, the given page is reported, although the bag is open.
test.each([
  ['/order/my-bag', 'item', 'menu page', 'basket screen'],
  ['/menu/burgers', 'item', undefined, 'menu screen'],
  ['/order/my-bag', 'location', 'location page', 'location page'],
] as const)('at %s, a favourite %s of "%s" is reported for "%s"', async (url, type, page, favorite_location) => {
  const { analytics, go, last } = await start();
  await go(url);
  analytics.favoriteEvent('favorite_add', 'Maple Burger', type, page);
  expect(last()).toEqual({
    event: 'favorite_add',
    favorite_name: 'Maple Burger',
    favorite_type: type,
    favorite_location,
  });
});
