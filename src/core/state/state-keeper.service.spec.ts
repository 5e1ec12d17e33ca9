import { ModelData } from '../models/base.model';
import { Basket } from '../models/basket.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppState } from './app-state';
import { PERSISTED_STATE_KEY } from './state-keeper.service';
import { launchStore } from './store-fixture';

const entry = () => localStorage.getItem(PERSISTED_STATE_KEY);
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
  place.menu = new Menu({ id: 7, restaurant: place });
  return place;
}

const basketAt = (place: Restaurant, data: ModelData<Basket> = {}) =>
  new Basket({
    id: 'b1',
    restaurant: place,
    timewanted: '20261221 18:30',
    products: [{ id: 1, name: 'Burger', quantity: 1 }],
    ...data,
  });

describe('the kept state', () => {
  test('comes back at the next launch as models, lean and on the restaurant’s clock', () => {
    const place = restaurant();
    const first = launchStore();
    first.dispatch('SET_LOCATION', place);
    first.dispatch('SET_BASKET', basketAt(place));
    first.dispatch('SET_REDIRECT', '/bag');
    first.dispatch('SET_FAVORITE_NAME', 'Friday');

    const { basket, selectedLocation, redirect, favoriteName } = launchStore().selectors.now();
    expect(basket).toBeInstanceOf(Basket);
    expect(basket).toMatchObject({ id: 'b1', products: [] });
    expect(basket?.timewanted?.format('HH:mm Z')).toBe('18:30 -05:00');
    expect(selectedLocation).toBeInstanceOf(Restaurant);
    expect(selectedLocation?.menu).toBeUndefined();
    expect(selectedLocation?.getBusinessHours()?.ranges?.[0].start?.format('HH:mm')).toBe('10:00');
    expect({ redirect, favoriteName }).toEqual({ redirect: '/bag', favoriteName: '' });
  });

  test('holds nothing of a card', () => {
    const { dispatch } = launchStore();
    const paymentData = {
      token: 'secret-1',
      billingaccounts: [{ billingmethod: 'creditcard', amount: 12, cardnumber: 'secret-2', cvv: 'secret-3' }],
    };
    dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ basket: basketAt(restaurant()), paymentData }));
    expect(entry()).toContain('"amount":12');
    expect(entry()).not.toContain('secret');
  });

  test('is written afresh when it was damaged, and none of it is logged', () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
    localStorage.setItem(PERSISTED_STATE_KEY, '{"appState":{"authenticationOauth":{"token":"abc" oops');
    launchStore();
    expect(JSON.parse(entry()!)).toEqual({
      appState: { curbsideArrivalOrders: [] },
      eventState: {},
      locationState: {},
      localAppState: {},
    });
    expect(log).toHaveBeenCalledOnce();
    expect(String(log.mock.calls[0])).not.toContain('abc');
  });

  test('is written only when something of it has changed, or a starting tab would undo what another one does', () => {
    launchStore().dispatch('SET_BASKET', basketAt(restaurant()));
    const write = vi.spyOn(Storage.prototype, 'setItem');
    const tab = launchStore();
    tab.dispatch('SET_FAVORITE_NAME', 'Friday');
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    expect(write).not.toHaveBeenCalled();
    tab.dispatch('SET_REDIRECT', '/bag');
    expect(write).toHaveBeenCalledOnce();
  });

  test('is gone when storage is full, and the store lives on', () => {
    const { selectors, dispatch } = launchStore();
    dispatch('AUTHENTICATE_OAUTH', { token: 'abc' });
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    dispatch('AUTHENTICATE_OAUTH', null);
    dispatch('SET_REDIRECT', '/bag');
    expect(selectors.now()).toMatchObject({ authenticationOauth: null, redirect: '/bag' });
    expect(entry()).toBeNull();
  });
});

describe('what another tab has stored', () => {
  function open(change: (place: Restaurant) => Partial<AppState>) {
    const place = restaurant();
    const tab = launchStore();
    tab.dispatch('SET_LOCATION', place);
    tab.dispatch('SET_BASKET', basketAt(place));
    tab.dispatch('CURBSIDE_ARRIVAL_ORDERS', [new Order({ oloid: 'o1' }), new Order({ oloid: 'o2' })]);
    storedElsewhere(change(place));
    tab.keeper.takeIn();
    return tab.selectors.now();
  }

  test('makes a new basket of the one on screen, with its lines and its clock', () => {
    const { basket } = open(() => ({ basket: { id: 'b1', tip: 3, timewanted: '2026-12-22T00:00:00.000Z' } as never }));
    expect(basket).toMatchObject({ tip: 3, products: [{ name: 'Burger' }] });
    expect(basket?.timewanted?.format('HH:mm Z')).toBe('19:00 -05:00');
  });

  test('is taken in from a build that keeps what this one works out by the clock', () => {
    const { selectedLocation, redirect } = open(() => ({
      selectedLocation: { id: 101, name: 'Main Street', isOpen: true, carryoutHoursLabel: [] } as never,
      redirect: '/bag',
    }));
    expect([selectedLocation?.name, selectedLocation?.isOpen, redirect]).toEqual(['Main Street', false, '/bag']);
  });

  test('replaces another restaurant and another basket whole', () => {
    const { basket, selectedLocation } = open(() => ({
      basket: { id: 'b2' } as never,
      selectedLocation: { id: 102, utcoffset: -6 } as never,
    }));
    expect(basket).toMatchObject({ id: 'b2', products: [] });
    expect(selectedLocation).toBeInstanceOf(Restaurant);
    expect(selectedLocation).toMatchObject({ id: 102, calendars: [] });
    expect(selectedLocation?.menu).toBeUndefined();
  });

  const ann = { authentication: { userguid: 'm-1' }, authenticationOauth: { token: 'old' } };

  test.each([
    ['signed the member out', { authentication: null, authenticationOauth: null, basket: null }],
    ['renewed her token', { ...ann, authenticationOauth: { token: 'new' } }],
  ])('stays when it has %s and this tab, which has slept, saves its own state', (_, stored) => {
    const tab = launchStore();
    tab.dispatch('AUTHENTICATE_OAUTH', ann.authenticationOauth);
    tab.dispatch('AUTHENTICATE', ann.authentication);
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere(stored as never);
    tab.dispatch('SET_REDIRECT', '/bag');
    expect(JSON.parse(entry()!).appState).toMatchObject(stored);
  });

  test('does not keep this tab from saving, though its models know the member by another name', () => {
    CoreEnvironment.supportsAPIv5 = true;
    storedElsewhere({ ...ann, authentication: { userId: 'u-1', emailaddress: 'ann@example.com' } } as never);
    launchStore().dispatch('SET_REDIRECT', '/bag');
    expect(JSON.parse(entry()!).appState).toMatchObject({ redirect: '/bag', authentication: { userId: 'u-1' } });
  });

  test('never brings a token without its member, not even at the start', () => {
    storedElsewhere({ authentication: null, authenticationOauth: { token: 'hers' } });
    const tab = launchStore();
    expect(tab.selectors.now().authenticationOauth).toBeNull();

    // While she signs in there is no member yet, in this one tab.
    tab.dispatch('AUTHENTICATE_OAUTH', { token: 'new' });
    storedElsewhere({ authentication: null, authenticationOauth: null });
    tab.keeper.takeIn();
    expect(tab.selectors.now().authenticationOauth?.token).toBe('new');
  });

  test('wakes nobody who watches what is as it was', () => {
    const tab = launchStore();
    tab.dispatch('SET_LOCATION', restaurant());
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    tab.dispatch('AUTHENTICATE', new User({ userguid: 'm-1', email: 'ann@example.com' }));
    const before = { ...tab.selectors.now() };
    const stored = JSON.parse(entry()!);
    storedElsewhere({ ...stored.appState, tipIndex: 2 });
    tab.keeper.takeIn();
    expect(tab.selectors.now().tipIndex).toBe(2);
    for (const field of ['basket', 'selectedLocation', 'authentication', 'curbsideArrivalOrders'] as const) {
      expect(tab.selectors.now()[field]).toBe(before[field]);
    }
  });

  test('is taken in from a tab that knows nothing of a part', () => {
    localStorage.setItem(PERSISTED_STATE_KEY, '{"appState":{"redirect":"/bag"},"localAppState":null}');
    const { selectors, store } = launchStore();
    expect(selectors.now().redirect).toBe('/bag');
    expect(store.selectSignal((root) => root.localAppState)()).toEqual({});
  });

  test('is not undone by a hidden tab that still holds the old bag', () => {
    const tab = launchStore();
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere({ basket: { id: 'b2' } });
    tab.dispatch('SET_BASKET', null);
    expect(JSON.parse(entry()!).appState.basket).toEqual({ id: 'b2' });
    tab.dispatch('SET_BASKET', new Basket({ id: 'b3' }));
    expect(JSON.parse(entry()!).appState.basket.id).toBe('b3');
  });

  test('goes with the member who signs out here', () => {
    const tab = launchStore();
    tab.dispatch('AUTHENTICATE', new User({ userguid: 'm-1' }));
    const { authentication } = JSON.parse(entry()!).appState;
    storedElsewhere({ authentication, lastSessionOrder: { orderResponse: { oloid: 'o1' } } });
    tab.dispatch('SESSION_ENDED', undefined);
    expect(JSON.parse(entry()!).appState).toMatchObject({ authentication: null });
    expect(entry()).not.toContain('o1');
  });

  test('stays, but for what this tab itself changes afterwards', () => {
    const tab = launchStore();
    tab.dispatch('SET_BASKET', basketAt(restaurant()));
    storedElsewhere({ basket: null, lastSessionOrder: { orderResponse: { oloid: 'o1' } } });
    tab.dispatch('SET_REDIRECT', '/bag');
    tab.dispatch('SET_TIP_INDEX', 1);
    expect(JSON.parse(entry()!).appState).toMatchObject({
      basket: null,
      lastSessionOrder: { orderResponse: { oloid: 'o1' } },
      redirect: '/bag',
      tipIndex: 1,
    });
  });

  test('does not undo an order of which the other tab had not heard when it wrote', () => {
    const tab = launchStore();
    tab.dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ orderResponse: new Order({ oloid: 'o1' }) }));
    storedElsewhere({ basket: null });
    tab.keeper.takeIn();
    tab.dispatch('SET_TIP_INDEX', 1);
    expect(JSON.parse(entry()!).appState).toMatchObject({ basket: null, lastSessionOrder: { orderResponse: {} } });
  });

  test.each(['the other tab', 'this tab'])(
    'keeps both changes when two tabs write at once and %s comes last',
    (last) => {
      const tab = launchStore();
      tab.dispatch('SET_BASKET', basketAt(restaurant()));
      const common = JSON.parse(entry()!).appState;
      vi.useFakeTimers({ now: Date.now() }).advanceTimersByTime(60_000);
      tab.dispatch('SET_LAST_SESSION_ORDER', new LastSessionOrder({ orderResponse: new Order({ oloid: 'o1' }) }));
      tab.dispatch('SET_BASKET', null);
      const own = entry()!;
      storedElsewhere({ ...common, redirect: '/bag' });
      const theirs = entry()!;
      if (last === 'this tab') localStorage.setItem(PERSISTED_STATE_KEY, own);
      window.dispatchEvent(new StorageEvent('storage', { key: PERSISTED_STATE_KEY, newValue: theirs }));
      expect(JSON.parse(entry()!).appState).toMatchObject({
        lastSessionOrder: { orderResponse: { oloid: 'o1' } },
        basket: null,
        redirect: '/bag',
      });
    },
  );

  test('takes an emptied field away and leaves the rest of a longer list', () => {
    const { basket, curbsideArrivalOrders } = open(() => ({
      basket: null,
      curbsideArrivalOrders: [{ oloid: 'o9' } as never],
    }));
    expect(basket).toBeNull();
    expect(curbsideArrivalOrders.map(({ oloid }) => oloid)).toEqual(['o9', 'o2']);
  });
});
