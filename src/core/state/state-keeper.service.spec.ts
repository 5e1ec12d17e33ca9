/*
 * Tests what survives in local storage and how tabs share it. Each `launchStore()` acts as one tab
 * or one start of the app, while `storedElsewhere` plays another tab by writing the shared entry
 * directly. `setItem` raises no storage event in its own window, so the tab under test learns of
 * such a change when it loads the entry or is about to write it. The first group follows the entry
 * through writing, restarting and failing; the second checks which side wins, field by field, when
 * the entry and the tab differ.
 */
import { ModelData } from '../models/base.model';
import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Menu } from '../models/menu.model';
import { OloReward } from '../models/olo-reward.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppState } from './app-state';
import { PERSISTED_STATE_KEY } from './kept-state';
import { launchStore } from './store-fixture';

const entry = () => localStorage.getItem(PERSISTED_STATE_KEY);
/**
 * Replaces the whole entry, so fields that a test leaves out are missing from it, which is
 * different from being `null`.
 */
const storedElsewhere = (appState: object) =>
  localStorage.setItem(PERSISTED_STATE_KEY, JSON.stringify({ appState, localAppState: {} }));

function restaurant() {
  const place = new Restaurant({
    id: 101,
    utcoffset: -5,
    isavailable: true,
    calendars: {
      calendar: [{ type: 'business', ranges: [{ weekday: 'Mon', start: '20261221 10:00', end: '20261221 22:00' }] }],
    },
  });
  // Restaurant and menu now refer to each other. `JSON.stringify` throws on such a cycle, so
  // saving has to leave the menu out.
  place.menu = new Menu({ id: 7, restaurant: place });
  return place;
}

/**
 * `data` is spread last, so a test can override any default, such as `products: []` for a basket
 * without lines.
 */
const basketAt = (place: Restaurant, data: ModelData<Basket> = {}) =>
  new Basket({
    id: 'b1',
    restaurant: place,
    timewanted: '20261221 18:30',
    products: [{ id: 1, name: 'Burger', quantity: 1 }],
    ...data,
  });

/**
 * `lastOrder(1, 7, 10)` is an order with `placedAt` 1, paid in two parts of 7 and 10.
 */
const lastOrder = (placedAt: number, ...amounts: number[]) =>
  new LastSessionOrder({ placedAt, paymentData: { billingaccounts: amounts.map((amount) => ({ amount })) } });

describe('the stored state', () => {
  test('is restored at the next start as models, with the restaurant’s time zone', () => {
    const place = restaurant();
    const first = launchStore();
    first.dispatch('SET_LOCATION', place);
    first.dispatch('SET_BASKET', basketAt(place));
    first.dispatch('SET_REDIRECT', '/bag');
    first.dispatch('SET_FAVORITE_NAME', 'Friday');

    const { basket, selectedLocation, redirect, favoriteName } = launchStore().selectors.now();
    expect(basket).toBeInstanceOf(Basket);
    // Lines aren't stored, so the empty list comes from `restoredBasket`.
    expect(basket).toMatchObject({ id: 'b1', products: [] });
    // The time is stored in UTC, as 23:30, and the restaurant's offset of -5 turns it back into
    // 18:30.
    expect(basket?.timewanted?.format('HH:mm Z')).toBe('18:30 -05:00');
    expect(selectedLocation).toBeInstanceOf(Restaurant);
    expect(selectedLocation?.menu).toBeUndefined();
    expect(selectedLocation?.getBusinessHours()?.ranges?.[0].start?.format('HH:mm')).toBe('10:00');
    expect({ redirect, favoriteName }).toEqual({ redirect: '/bag', favoriteName: '' });
  });

  test('contains no card data', () => {
    const { dispatch } = launchStore();
    const paymentData = {
      token: 'secret-1',
      billingaccounts: [{ billingmethod: 'creditcard', amount: 12, cardnumber: 'secret-2', cvv: 'secret-3' }],
    };
    dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ basket: basketAt(restaurant()), paymentData }));
    // The amount proves that the payment was stored at all; otherwise the next check would also
    // pass for an entry without it.
    expect(entry()).toContain('"amount":12');
    expect(entry()).not.toContain('secret-');
  });

  test('is replaced if it is damaged, and isn’t logged', () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
    // The token stands in the broken text because a parse error can quote its input, which would
    // then reach the log.
    localStorage.setItem(PERSISTED_STATE_KEY, '{"appState":{"authenticationOauth":{"token":"abc" oops');
    launchStore();
    // `loadPart` removes the damaged entry and stores the fresh state. That sets `text`, so the
    // constructor doesn't store a second time and `writes` has one id.
    expect(JSON.parse(entry()!)).toEqual({
      appState: { curbsideArrivalOrders: [] },
      eventState: {},
      locationState: {},
      localAppState: {},
      writes: [expect.any(String)],
    });
    expect(log).toHaveBeenCalledOnce();
    expect(String(log.mock.calls[0])).not.toContain('abc');
  });

  test('is written only after a change, otherwise a new tab could undo another one’s change', () => {
    // Fills the entry before the spy exists, so that the tab below finds text at its start and has
    // no reason to write.
    launchStore().dispatch('SET_BASKET', basketAt(restaurant()));
    const write = vi.spyOn(Storage.prototype, 'setItem');
    const tab = launchStore();
    tab.dispatch('SET_FAVORITE_NAME', 'Friday');
    // A new object with the same data as the stored basket is no change.
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    expect(write).not.toHaveBeenCalled();
    tab.dispatch('SET_REDIRECT', '/bag');
    expect(write).toHaveBeenCalledOnce();
  });

  test('is deleted if storage is full, and the state still changes', () => {
    const { selectors, dispatch } = launchStore();
    // This write still succeeds, so the entry holds a token that the failing sign-out below must
    // not leave behind.
    dispatch('AUTHENTICATE_OAUTH', { token: 'abc' });
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    dispatch('AUTHENTICATE_OAUTH', null);
    // A second action shows that the failed write hasn't stopped the store.
    dispatch('SET_REDIRECT', '/bag');
    expect(selectors.now()).toMatchObject({ authenticationOauth: null, redirect: '/bag' });
    expect(entry()).toBeNull();
  });
});

describe('the state from another tab', () => {
  // Gives a tab its own restaurant, basket, last order and two curbside orders, then loads an
  // entry with just the fields that `change` returns. The result is the state after the merge.
  function open(change: (place: Restaurant) => Partial<AppState>) {
    const place = restaurant();
    const tab = launchStore();
    tab.dispatch('SET_LOCATION', place);
    tab.dispatch('SET_BASKET', basketAt(place));
    tab.dispatch('SET_LAST_SESSION_ORDER', lastOrder(1, 7, 10));
    tab.dispatch('CURBSIDE_ARRIVAL_ORDERS', [new Order({ oloid: 'o1' }), new Order({ oloid: 'o2' })]);
    storedElsewhere(change(place));
    tab.keeper.loadStored();
    return tab.selectors.now();
  }

  test('doesn’t change a basket with lines, unless it was moved', () => {
    const tab = launchStore();
    // Returns whether the tab still has the same basket object, and whether its lines must be
    // loaded again.
    const outdated = (change: object) => {
      const basket = basketAt(restaurant(), { vendorid: 101, total: 5 });
      // A new object also resets the result of the previous call, because `isBasketOutdated`
      // compares references.
      tab.dispatch('SET_BASKET', basket);
      storedElsewhere({ basket: { ...JSON.parse(entry()!).appState.basket, ...change } });
      tab.keeper.loadStored();
      return [tab.selectors.now().basket === basket, tab.keeper.isBasketOutdated()];
    };
    expect(outdated({})).toEqual([true, false]);
    // The total differs from 5, so the basket is reported as outdated, but it stays in place
    // because storage has no lines to replace its own.
    expect(outdated({ total: 9 })).toEqual([true, true]);
    // Another `vendorid` means that the basket was moved, so the stored one wins, even without
    // lines.
    expect(outdated({ total: 9, vendorid: 102 })).toEqual([false, true]);
    expect(tab.selectors.now().basket).toMatchObject({ total: 9, vendorid: 102, products: [] });
  });

  test('adds a reward to an empty basket as a model', () => {
    const tab = launchStore();
    tab.dispatch('SET_BASKET', basketAt(restaurant(), { products: [], appliedrewards: [] }));
    // The merge puts this plain reward into a real `Basket`, which passes the `instanceof` check.
    // `isStored` has to find it in the list.
    storedElsewhere({ basket: { id: 'b1', appliedrewards: [{ rewardid: 3 }] } });
    tab.keeper.loadStored();
    expect(tab.selectors.now().basket?.appliedrewards?.[0]).toBeInstanceOf(OloReward);
  });

  test('can come from a build that stores computed fields', () => {
    // The same id makes this a merge into the existing restaurant. `isOpen` is stored as true, but
    // the result stays false, because the class computes it.
    const { selectedLocation, redirect } = open(() => ({
      selectedLocation: { id: 101, name: 'Main Street', isOpen: true, carryoutHoursLabel: [] } as never,
      redirect: '/bag',
    }));
    expect([selectedLocation?.name, selectedLocation?.isOpen, redirect]).toEqual(['Main Street', false, '/bag']);
  });

  test('is merged after an action without data, and damaged text is ignored', () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const { store, selectors } = launchStore();
    // `true` has no `appState`, so the meta-reducer reads local storage itself.
    const dispatchUpdate = () => store.dispatch({ type: 'STORAGE_UPDATED', payload: true });
    storedElsewhere({ redirect: '/bag' });
    dispatchUpdate();
    localStorage.setItem(PERSISTED_STATE_KEY, '{"appState":');
    dispatchUpdate();
    expect(selectors.now().redirect).toBe('/bag');
  });

  test('replaces another restaurant, basket or last order completely', () => {
    const { basket, selectedLocation, lastSessionOrder } = open(() => ({
      basket: { id: 'b2' } as never,
      selectedLocation: { id: 102, utcoffset: -6 } as never,
      lastSessionOrder: lastOrder(2, 7),
    }));
    expect(lastSessionOrder?.paymentData?.billingaccounts).toMatchObject([{ amount: 7 }]);
    expect(basket).toMatchObject({ id: 'b2', products: [] });
    expect(selectedLocation).toBeInstanceOf(Restaurant);
    expect(selectedLocation).toMatchObject({ id: 102, calendars: [] });
    expect(selectedLocation?.menu).toBeUndefined();
  });

  const ann = { authentication: { userguid: 'm-1' }, authenticationOauth: { token: 'old' } };

  test.each([
    ['signed the member out', { authentication: null, authenticationOauth: null, basket: null }],
    ['renewed the token', { ...ann, authenticationOauth: { token: 'new' } }],
  ])('isn’t overwritten by an inactive tab after another one has %s', (_, stored) => {
    // This tab never loads the entry written below. Its next write must notice that the stored
    // session is no longer the one it knows.
    const tab = launchStore();
    tab.dispatch('AUTHENTICATE_OAUTH', ann.authenticationOauth);
    tab.dispatch('AUTHENTICATE', ann.authentication);
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere(stored as never);
    tab.dispatch('SET_REDIRECT', '/bag');
    expect(JSON.parse(entry()!).appState).toMatchObject(stored);
  });

  test('doesn’t prevent this tab from saving if it identifies the member by another field', () => {
    CoreEnvironment.supportsAPIv5 = true;
    // The second `authentication` replaces the one from `ann`. It has no `userguid`, so
    // `memberKey` falls back to `emailaddress`.
    storedElsewhere({ ...ann, authentication: { userId: 'u-1', emailaddress: 'ann@example.com' } } as never);
    launchStore().dispatch('SET_REDIRECT', '/bag');
    expect(JSON.parse(entry()!).appState).toMatchObject({ redirect: '/bag', authentication: { userId: 'u-1' } });
  });

  test('never contains a token without its member', () => {
    storedElsewhere({ authentication: null, authenticationOauth: { token: 'hers' } });
    const tab = launchStore();
    expect(tab.selectors.now().authenticationOauth).toBeNull();

    // During a sign-in, only this tab has a token without a member.
    tab.dispatch('AUTHENTICATE_OAUTH', { token: 'new' });
    storedElsewhere({ authentication: null, authenticationOauth: null });
    tab.keeper.loadStored();
    expect(tab.selectors.now().authenticationOauth?.token).toBe('new');
  });

  test('keeps the records of unchanged fields', () => {
    const tab = launchStore();
    tab.dispatch('SET_LOCATION', restaurant());
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    tab.dispatch('AUTHENTICATE', new User({ userguid: 'm-1', email: 'ann@example.com' }));
    // The copy is shallow, so it holds the very records that `toBe` compares below.
    const before = { ...tab.selectors.now() };
    const stored = JSON.parse(entry()!);
    // `tipIndex` is the one changed field. A new reference for any of the others would make its
    // selector emit without a change.
    storedElsewhere({ ...stored.appState, tipIndex: 2 });
    tab.keeper.loadStored();
    expect(tab.selectors.now().tipIndex).toBe(2);
    for (const field of ['basket', 'selectedLocation', 'authentication', 'curbsideArrivalOrders'] as const) {
      expect(tab.selectors.now()[field]).toBe(before[field]);
    }
  });

  test('may lack a whole slice', () => {
    localStorage.setItem(PERSISTED_STATE_KEY, '{"appState":{"redirect":"/bag"},"localAppState":null}');
    const { selectors, store } = launchStore();
    expect(selectors.now().redirect).toBe('/bag');
    expect(store.selectSignal((root) => root.localAppState)()).toEqual({});
  });

  test('isn’t overwritten by a hidden tab with the old basket', () => {
    const tab = launchStore();
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere({ basket: { id: 'b2' } });
    // Removes b1, the basket this tab knew, so the stored b2 stays. A new basket such as b3 is a
    // choice made here and does replace it.
    tab.dispatch('SET_BASKET', null);
    expect(JSON.parse(entry()!).appState.basket).toEqual({ id: 'b2' });
    tab.dispatch('SET_BASKET', new Basket({ id: 'b3' }));
    expect(JSON.parse(entry()!).appState.basket.id).toBe('b3');
  });

  test('is deleted when the member signs out in this tab', () => {
    const tab = launchStore();
    tab.dispatch('AUTHENTICATE', new User({ userguid: 'm-1' }));
    // Reuses the stored member, so that the entry still belongs to the session that this tab ends.
    const { authentication } = JSON.parse(entry()!).appState;
    // This tab hasn't loaded the order, yet signing out must delete it too.
    storedElsewhere({ authentication, lastSessionOrder: { orderResponse: { oloid: 'order-1' } } });
    tab.dispatch('SESSION_ENDED', undefined);
    expect(JSON.parse(entry()!).appState).toMatchObject({ authentication: null });
    expect(entry()).not.toContain('order-1');
  });

  test('is kept, except for what this tab changes later', () => {
    const tab = launchStore();
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere({ basket: null, lastSessionOrder: { orderResponse: { oloid: 'o1' } } });
    tab.dispatch('SET_REDIRECT', '/bag');
    // The second write matters: after the first, the entry is this tab's own text, but the changes
    // of the other tab still aren't loaded and must survive again.
    tab.dispatch('SET_TIP_INDEX', 1);
    expect(JSON.parse(entry()!).appState).toMatchObject({
      basket: null,
      lastSessionOrder: { orderResponse: { oloid: 'o1' } },
      redirect: '/bag',
      tipIndex: 1,
    });
  });

  test('doesn’t remove an order that the other tab didn’t know', () => {
    const tab = launchStore();
    tab.dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ orderResponse: new Order({ oloid: 'o1' }) }));
    // The entry has no `lastSessionOrder`. A missing field leaves the tab's value alone, whereas
    // `null` clears it, as with the basket.
    storedElsewhere({ basket: null });
    tab.keeper.loadStored();
    tab.dispatch('SET_TIP_INDEX', 1);
    expect(JSON.parse(entry()!).appState).toMatchObject({ basket: null, lastSessionOrder: { orderResponse: {} } });
  });

  test('clears an emptied field, and keeps the rest of a longer list', () => {
    const { basket, curbsideArrivalOrders } = open(() => ({
      basket: null,
      curbsideArrivalOrders: [{ oloid: 'o9' } as never],
    }));
    expect(basket).toBeNull();
    // Lists merge by index: o9 goes into the first record in place of o1, and the second keeps o2.
    expect(curbsideArrivalOrders.map(({ oloid }) => oloid)).toEqual(['o9', 'o2']);
  });
});
