/*
 * Checks what the two analytics services leave in the page's arrays, `dataLayer` and
 * `firebaseLayer`, when they are given typed events. Each test calls `start`, which applies the
 * settings, empties both arrays and waits for the provider to initialize; then it passes events to
 * the provider and reads the newest entries. The store has the real reducers, whereas script
 * loading is replaced by a mock. The product, basket lines and purchase are shared, so a changed
 * number affects the expectations of several tests.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Order } from '../models/order.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import {
  AccountCreatedEvent,
  AccountUpdatedEvent,
  CheckoutConversionEvent,
  GenericTrackingEvent,
  ProductImpressionEvent,
} from '../state/event.models';
import { rootReducers } from '../state/root.reducers';
import { storeConfig } from '../state/store-config';
import { TemplateService } from '../util/template.service';
import type { AnalyticsProviderBase } from './analytics-provider.base';
import { GorvelFirebaseAnalyticsService } from './gorvel-firebase-analytics.service';
import { GorvelGtmService } from './gorvel-gtm.service';

/**
 * Both arrays are optional because they exist only once `start` has assigned them. Entries of
 * `firebaseLayer` are typed as array-like, since Google's tag script queues `arguments` objects,
 * which are not real arrays.
 */
const page = window as { dataLayer?: object[]; firebaseLayer?: ArrayLike<unknown>[] };
/**
 * Resolves at once without adding a script, so initialization can finish without a network.
 */
const loadScript = vi.fn(async () => undefined);

/**
 * The two ids differ on purpose of the checks: reports must contain `chainproductid`, 70, and not
 * `id`, 7.
 */
const burger = new Product({
  id: 7,
  chainproductid: 70,
  name: 'Burger',
  cost: 8,
  category: { id: 3, name: 'Burgers' },
});
/**
 * Two pieces at 8 make 16, while the order's total below is 20. The difference shows which of the
 * two a format reports.
 */
const lines = [{ id: 1, productId: 7, quantity: 2, costperproduct: 8, totalcost: 16 }];
const purchase = new CheckoutConversionEvent({
  location: new Restaurant({ extref: 'OH-1', name: 'Main Street' }),
  products: [{ categoryProduct: burger, basketProduct: lines[0] }],
  lastSessionOrder: new LastSessionOrder({
    basket: new Basket({ products: lines }),
    orderResponse: new Order({ oloid: '9001', total: 20, taxes: [], deliverymode: 'pickup', customerhandoffcharge: 0 }),
  }),
});

/**
 * Returns the provider together with the result of `initProvider`, which is false when the
 * settings don't enable it.
 */
async function start(Provider: new () => AnalyticsProviderBase, settings: Settings) {
  // Later sources win in `Object.assign`, so a test's settings can replace these defaults.
  Object.assign(CoreEnvironment, { vendorName: "Mapley's", tagManagerIds: ['GTM-1', 'GTM-2'] }, settings);
  // New arrays keep the entries of an earlier test out of the checks. They are assigned before the
  // provider is created and initialized.
  Object.assign(page, { dataLayer: [], firebaseLayer: [] });
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers, storeConfig),
      provideTranslateService(),
      { provide: TemplateService, useValue: { scripts: {}, loadScript } },
    ],
  });
  const provider = TestBed.inject(Provider);
  return { provider, isReady: await provider.initProvider() };
}

test('sends a purchase to the tag manager in the older format', async () => {
  const { provider, isReady } = await start(GorvelGtmService, { enableGTMTracking: true });
  expect(isReady).toBe(true);
  // One script is expected for each of the two ids in `tagManagerIds`. The mock is shared by the
  // tests here, so calls made before this line would count too.
  expect(loadScript.mock.calls.length).toBe(2);
  provider.checkoutConversion(purchase);
  // The revenue is the order's total, 20, not the 16 of its lines. `toEqual` ignores properties
  // that are undefined, so the missing coupon needs no mention.
  expect(page.dataLayer!.at(-1)).toEqual({
    event: 'purchase',
    platform: 'web app',
    handoffMode: 'pickup',
    ecommerce: {
      purchase: {
        actionField: { id: '9001', affiliation: 'OH-1', revenue: 20, tax: 0, tip: 0, shipping: 0 },
        products: [
          { name: 'Burger', id: 70, brand: "Mapley's", category: 'Burgers', categoryid: 3, price: 8, quantity: 2 },
        ],
      },
    },
  });
  // Position 0 on the page must be reported as 1.
  provider.productImpressions([new ProductImpressionEvent({ categoryProduct: burger, list: 'Burgers', position: 0 })]);
  expect(page.dataLayer!.at(-1)).toMatchObject({ ecommerce: { impressions: [{ name: 'Burger', position: 1 }] } });
});

test('sends a purchase to Firebase’s own script in a browser', async () => {
  const settings = { enableFirebaseAnalytics: true, firebaseInitOptions: { measurementId: 'G-1' } };
  const { provider, isReady } = await start(GorvelFirebaseAnalyticsService, settings);
  expect(isReady).toBe(true);
  provider.checkoutConversion(purchase);
  // The event reaches the array only some time after `checkoutConversion` returns, so the test has
  // to poll for it.
  await vi.waitFor(() => expect(page.firebaseLayer!.at(-1)![0]).toBe('event'));
  const item = { item_brand: "Mapley's", item_category: 'Burgers', item_id: 70, item_name: 'Burger' };
  // The entry is copied into a real array for the comparison. Here the value is 16, the sum of the
  // lines, and the location is the name, not the `extref`.
  expect([...Array.from(page.firebaseLayer!.at(-1)!)]).toEqual([
    'event',
    'purchase',
    {
      currency: 'USD',
      items: [{ ...item, price: 8, quantity: 2 }],
      handoff_mode: 'pickup',
      shipping: 0,
      tax: 0,
      transaction_id: '9001',
      discount_name: 'no discount',
      discount_amount: 'no discount',
      location: 'Main Street',
      payment_type: 'Unspecified',
      value: 16,
      send_to: 'G-1',
    },
  ]);
});

test.each([GorvelGtmService, GorvelFirebaseAnalyticsService])('%o is disabled by default', async (Provider) => {
  expect(await start(Provider, {})).toMatchObject({ isReady: false });
  // A disabled provider must not add even a setup entry to either array.
  expect(page).toMatchObject({ dataLayer: [], firebaseLayer: [] });
});

test('reports a member’s consents after the account was created or changed', async () => {
  const { provider } = await start(GorvelGtmService, { enableGTMTracking: true, gtmGAVersion: '4v2' });
  // Initialization may already have added entries, so only those after this length are compared.
  const before = page.dataLayer!.length;
  const profile = { loyaltyId: '5', emailOptIn: true, pushOptIn: true };
  // The failed attempt must add nothing, neither a consent nor a `sign_up`. The first four
  // expected entries come from the successful call after it, with the consents before the account
  // event.
  provider.accountCreated(new AccountCreatedEvent({ type: 'email', success: false, profile }));
  provider.accountCreated(new AccountCreatedEvent({ type: 'email', success: true, profile }));
  provider.accountUpdated(new AccountUpdatedEvent({ type: 'profile', success: true, profile: { pushOptIn: true } }));
  expect(page.dataLayer!.slice(before)).toMatchObject([
    { event: 'optin_loyalty', optin_location: 'signup' },
    { event: 'optin_email' },
    { event: 'optin_push' },
    { event: 'sign_up', method: 'email' },
    { event: 'optin_push', optin_location: 'profile' },
    { event: 'account_updated' },
  ]);
});

test('sends an event without `null` values, and does not change the original', async () => {
  const settings = { enableGTMTracking: true, gtmGAVersion: '4v2', supportsNullificationOfAnalyticsEcom: true };
  const { provider } = await start(GorvelGtmService, settings);
  // Covers the cases that must be told apart: `null` is removed at any of these depths and 0
  // stays. The object that was empty from the start is dropped, but `nested`, which is emptied
  // only by the removal, is sent as `{}`.
  const params = {
    size: null,
    extra: {},
    nested: { part: null },
    count: 0,
    ecommerce: { items: [{ id: null, name: 'A' }] },
  };
  const event = new GenericTrackingEvent({ event: 'x', params: { ...params } });
  provider.genericTrackingEvent(event);
  const sent = { event: 'x', nested: {}, count: 0, ecommerce: { items: [{ name: 'A' }] } };
  // The entry with `ecommerce: null` has to come first. A tag manager merges successive entries,
  // so without it, fields of an earlier shop event could remain.
  expect(page.dataLayer!.slice(-2)).toEqual([{ ecommerce: null }, sent]);
  expect(event.params).toEqual(params);
});
