/*
 * Drives `OrderService` against canned answers, keyed by request name, and checks the alerts,
 * requests, navigation and state that result. A canned answer is a value, a failure or a function
 * that runs during the request. `setUp` builds the facade, a fake router and the service, and its
 * `opened` list records navigation in order. An operation that asks a question stays pending until
 * it is answered, so tests keep its promise, call `next`, and await the promise afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, basketAt, facadeWith, member, offline, refusal, restaurant } from '../facade/facade-fixture';
import { Basket } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { EventStateActions } from '../state/event-state-actions.service';
import { StartOrderEvent } from '../state/event.models';
import { OrderService } from './order.service';

const fries = { name: 'Fries', productId: 1, quantity: 1 };
const shake = { name: 'Shake', productId: 2, quantity: 1 };
/**
 * `data` is spread last, so a test can override any default, for instance `vendorid` or
 * `products`.
 */
const placed = (data: object = {}) => new Order({ id: 'o1', vendorid: 101, products: [fries], ...data } as object);
const favorite = (id: number, name: string) => new FavoriteOrder({ id, name, vendorid: 101, products: [fries] });

/**
 * Answers passed by a test win over the default bag with one line of fries. The favourite search
 * is switched on, because `findAssociatedFav` returns `undefined` without that setting.
 */
function setUp(answers: Answers = {}) {
  const opened: string[] = [];
  const navigateByUrl = async (url: string) => opened.push(url);
  // The service gets this very object, so a test can assign `url` in the middle of a request to
  // simulate a guest who leaves the page.
  const router = { url: '/order/recent', currentNavigation: () => null, navigateByUrl };
  // Must come before the first injection, after which TestBed accepts no more providers.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Platform, useValue: { is: () => false } },
      { provide: Router, useValue: router },
    ],
  });
  const filled = basketAt(101, { products: [fries] });
  const facade = facadeWith(
    { createBasketFromOrder: filled, getBasket: filled, ...answers },
    { searchForAssociatedFavorite: true },
  );
  const orders = TestBed.inject(OrderService);
  // Number of alerts seen so far. Answered alerts stay in the list, so after one answer this is 1
  // and `next` waits until there are 2.
  let answered = 0;
  /** Waits for the next alert, taps one of its buttons, and returns its text. */
  const next = async (confirmed: boolean) => {
    await vi.waitFor(() => expect(facade.alerts().length).toBeGreaterThan(answered));
    answered = facade.alerts().length;
    // Read before answering, because the answer lets the operation go on.
    const { title, description } = facade.alerts().at(-1)!;
    facade.answer(confirmed);
    return `${title}: ${description}`;
  };
  const count = (name: string) => facade.sent.filter((sent) => sent === name).length;
  return { ...facade, orders, router, opened, next, count };
}

describe('a reorder', () => {
  test('asks whether to continue without sold-out items, and shows a further failure', async () => {
    const { orders, next, opened, count } = setUp({ createBasketFromOrder: offline() });
    // Not awaited yet: the reorder can't finish before both alerts below are answered.
    const done = orders.reorder(placed({ unavailableproducts: [fries, shake] }));
    expect(await next(true)).toBe(
      "We're Sorry: The following item(s) are currently unavailable: Fries,Shake. Would you like to proceed without them?",
    );
    expect(await next(true)).toBe("We're Sorry: Check your connection, then try again.");
    await done;
    // One request, not two: the first attempt is rejected before anything is sent, and only the
    // forced second attempt reaches the offline answer.
    expect([count('createBasketFromOrder'), opened]).toEqual([1, []]);
  });

  // The last column is the expected number of requests. Refusal 211 counts as an unavailable item,
  // so the question is appended and a "yes" sends a second, forced request. Refusal 218 is only
  // shown, which leaves it at 1.
  test.each([
    ['an item', refusal(211, 'Iced Tea is sold out.'), 'Iced Tea is sold out. Would you like to proceed?', 2],
    ['the restaurant', refusal(218, 'Closed.'), 'Closed.', 1],
  ])('after a refusal of %s, shows the reason and retries if possible', async (_, failure, text, tries) => {
    const { orders, next, count } = setUp({ createBasketFromOrder: failure });
    // The retry in the first row is refused as well and leads to another alert, which nobody
    // answers here. So the test waits for the request count instead of the reorder.
    void orders.reorder(placed());
    expect(await next(true)).toBe(`We're Sorry: ${text}`);
    await vi.waitFor(() => expect(count('createBasketFromOrder')).toBe(tries));
  });

  test('asks before it replaces a bag, even at the same restaurant', async () => {
    const { orders, dispatch, next, opened, sent } = setUp();
    dispatch('SET_BASKET', basketAt(101, { products: [shake] }));
    const refused = orders.reorder(placed());
    await next(false);
    await refused;
    // Declining ends the reorder before any request, so both lists are still empty.
    expect([sent, opened]).toEqual([[], []]);
    const agreed = orders.reorder(placed());
    await next(true);
    await agreed;
    expect(opened).toEqual(['/order/my-bag']);
  });

  // The rows cover the two places that open the bag: directly after its creation, and at the end
  // of `setDelivery`.
  test.each([
    ['pickup', {}],
    ['delivery', { deliverymode: 'delivery', deliveryaddress: { streetaddress: '12 Oak Ave' } }],
  ])('for %s does not open the bag if the guest has left the page', async (_, data) => {
    const createBasketFromOrder = () => {
      // The page changes while the request runs, after `createBasketFromOrder` has taken its
      // `stayCheck`.
      router.url = '/rewards';
      return basketAt(101, { products: [fries] });
    };
    const { orders, router, opened, now } = setUp({
      createBasketFromOrder,
      location: (id: number) => restaurant(id, { candeliver: true }),
      deliveryAddress: (basket: object) => basket,
    });
    await orders.reorder(placed(data));
    // The bag is still created with its one line; only the navigation is left out.
    expect([now().basket?.products.length, opened]).toEqual([1, []]);
  });

  test('of a delivery is reported as a delivery, and opens the bag after the address is set', async () => {
    const { orders, opened } = setUp({
      getBasket: (basket: object) => basket,
      location: (id: number) => restaurant(id, { candeliver: true }),
      deliveryAddress: async (basket: object) => {
        // Delays the answer to a later task. If `setDelivery` didn't wait for the address, the bag
        // would be opened first and the order of entries would differ.
        await new Promise((resolve) => setTimeout(resolve));
        opened.push('the address');
        return new Basket({ ...basket, deliverymode: 'delivery' });
      },
    });
    TestBed.inject(EventStateActions).reports.subscribe(({ name, event }) => {
      // Goes into the same list as the address and the navigation, so that a single comparison
      // proves the order of all three.
      if (name === 'startOrder') opened.push(`reported as ${(event as StartOrderEvent).order.deliverymode}`);
    });
    await orders.reorder(placed({ deliverymode: 'delivery', deliveryaddress: { streetaddress: '12 Oak Ave' } }));
    expect(opened).toEqual(['the address', 'reported as delivery', '/order/my-bag']);
  });

  test('of a delivery shows why the address is refused, then opens the bag', async () => {
    const { orders, next, opened } = setUp({ dispatchAddress: refusal(202, 'Too far.') });
    const done = orders.reorder(placed({ deliverymode: 'dispatch', deliveryaddress: { streetaddress: '12 Oak Ave' } }));
    // This title comes from `setDelivery`, which catches the refusal itself. It therefore doesn't
    // count as a failed reorder, and the bag opens once the alert is answered.
    expect(await next(true)).toBe("Sorry, something's wrong: Too far.");
    await done;
    expect(opened).toEqual(['/order/my-bag']);
  });
});

test('changing an order also selects its restaurant', async () => {
  const bag = basketAt(102, { products: [fries] });
  const { orders, dispatch, now } = setUp({ modifyOrder: bag, getBasket: bag });
  dispatch('SET_LOCATION', restaurant(101));
  // There is no bag to replace yet, so no question is asked and the call can be awaited directly.
  expect(await orders.modifyOrder(placed({ vendorid: 102 }))).toBe(true);
  expect(now().selectedLocation?.id).toBe(102);
});

describe('favourites', () => {
  // In the second row the order lists the shake as a normal line. Only the default bag from
  // `setUp`, which holds just fries, lacks it.
  test.each([
    ['as the order shows', placed({ unavailableproducts: [shake] })],
    ['as its copy shows', placed({ products: [fries, shake] })],
  ])('an order with an unavailable shake is not saved, %s', async (_, order) => {
    const { orders, dispatch, alerts, sent } = setUp({ favoriteOrders: [] });
    dispatch('AUTHENTICATE', member());
    // Rejects without a tap on the alert, because `addToFavorite` doesn't wait for it to be
    // closed.
    await expect(orders.addToFavorite(order)).rejects.toBeTruthy();
    expect(alerts().map(({ description }) => description)).toEqual([['Shake is currently unavailable.']]);
    expect(sent).not.toContain('addFavoriteOrder');
  });

  test('are saved, even if the list cannot be reloaded', async () => {
    const saved = [favorite(1, 'Lunch'), favorite(2, 'Lunch')];
    const { orders, dispatch, alerts } = setUp({
      // The first load knows only favourite 1, and a forced reload fails. The saved answer holds 1
      // and 2, both called "Lunch", so the new one is the id that wasn't known before: 2.
      favoriteOrders: (_: unknown, force: boolean) => (force ? offline() : [saved[0]]),
      addFavoriteOrder: saved,
    });
    dispatch('AUTHENTICATE', member());
    dispatch('SET_FAVORITE_NAME', 'Lunch');
    expect(await orders.addToFavorite(placed())).toMatchObject({ id: 2 });
    expect(alerts()).toEqual([]);
  });

  test('the right one is removed, even if names repeat', async () => {
    const known = [favorite(1, 'Lunch'), favorite(2, 'Lunch'), favorite(3, 'Tea')];
    const gone: number[] = [];
    const { orders, dispatch, next } = setUp({
      favoriteOrders: known,
      deleteFavoriteOrder: (_: unknown, { id }: FavoriteOrder) => gone.push(id),
    });
    dispatch('AUTHENTICATE', member());
    // A name is looked up in the state only, so the list has to be there first.
    dispatch('FAVORITE_ORDERS', known);
    // Two favourites share this name, so the call throws before it asks anything, and `next` isn't
    // needed.
    await expect(orders.deleteFavoriteOrder('Lunch')).rejects.toThrow('Lunch');
    // An object is taken as it is, even with a repeated name, while "Tea" is unique and resolves
    // to id 3.
    for (const wanted of [favorite(2, 'Lunch'), 'Tea']) {
      const done = orders.deleteFavoriteOrder(wanted);
      await next(true);
      expect(await done).toBe(true);
    }
    expect(gone).toEqual([2, 3]);
  });

  test('an order matches a favourite with the same restaurant, lines and options, however sorted', () => {
    const { orders } = setUp();
    const [cheese, bacon] = [
      { name: 'Cheese', quantity: 1 },
      { name: 'Bacon', quantity: 1 },
    ];
    const burger = (...choices: object[]) => ({ name: 'Burger', quantity: 1, choices });
    const same = new FavoriteOrder({ id: 7, vendorid: 101, products: [fries, burger(bacon, cheese)] });
    // Against favourite 7: reversed lines and options match, and so does a burger that is now
    // unavailable. A missing bacon or another restaurant prevents the match.
    const lists = [
      [placed({ products: [burger(cheese, bacon), fries] }), 7],
      [placed({ products: [fries], unavailableproducts: [burger(cheese, bacon)] }), 7],
      [placed({ products: [burger(cheese), fries] }), undefined],
      [placed({ vendorid: 102, products: [burger(cheese, bacon), fries] }), undefined],
    ] as const;
    for (const [order, id] of lists) expect(orders.findAssociatedFav(order, [same])?.id).toBe(id);
  });
});

test('a refresh returns whether both lists were loaded', async () => {
  const { orders, dispatch, now } = setUp({ favoriteOrders: [favorite(1, 'Lunch')], recent: offline() });
  // Signed out, there is nothing to load, so the result is `true` although the recent orders would
  // fail.
  expect(await orders.doRefresh()).toBe(true);
  dispatch('AUTHENTICATE', member());
  expect(await orders.doRefresh(true)).toBe(false);
  // The lists load independently: the favourites are stored although the recent orders failed.
  expect([now().favoriteOrders?.length, now().recent]).toEqual([1, undefined]);
});

test('a late menu does not replace that of a restaurant chosen since', async () => {
  const { orders, dispatch, now } = setUp({ menu: async ({ id }: { id: number }) => ({ id }) });
  dispatch('SET_LOCATION', restaurant(101));
  // Left pending on purpose, so that restaurant 102 is chosen before the menu of 101 arrives.
  const late = orders.fetchSelectedMenu(restaurant(101));
  dispatch('SET_LOCATION', restaurant(102));
  await late;
  // The late menu is dropped without a rejection, and the state stays empty until the menu of 102
  // is fetched.
  expect(now().selectedMenu).toBeUndefined();
  await orders.fetchSelectedMenu(restaurant(102));
  expect(now().selectedMenu).toMatchObject({ id: 102 });
});
