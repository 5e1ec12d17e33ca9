import { TestBed } from '@angular/core/testing';
import { Basket } from '../models/basket.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { User } from '../models/user.model';
import { ActionName } from './dispatcher';
import { LocalAppStateActions } from './local-app-state-actions.service';
import { LocalAppStateSelectors } from './local-app-state-selectors.service';
import { launchStore } from './store-fixture';

const address = (data: Partial<UserDeliveryAddress>) =>
  new UserDeliveryAddress({ streetaddress: '1 Main St', ...data });

describe('the main slice', () => {
  test('a stream emits its current value, then only changes of its field', () => {
    const { selectors, store, dispatch } = launchStore();
    const basket = new Basket({ id: 'b1' });
    const told: unknown[] = [];
    selectors.basket.subscribe((value) => told.push(value));

    dispatch('SET_BASKET', basket);
    dispatch('SET_REDIRECT', '/bag');
    store.dispatch({ type: 'SOMETHING_ELSE', payload: 1 });
    dispatch('SET_BASKET', null);

    expect(told).toEqual([undefined, basket, null]);
  });

  test('a dispatch changes the snapshot at once', () => {
    const { selectors, dispatch } = launchStore();
    expect(selectors.now()).toMatchObject({ confirmAlert: false, curbsideArrivalOrders: [] });
    dispatch('BASKET_TRANSFER', new Basket({ id: 'b2', itemsnottransferred: ['Iced Tea'] }));
    expect(selectors.now()).toMatchObject({ basket: { id: 'b2' }, itemsnottransferred: ['Iced Tea'] });
  });

  test('adds a guest’s address at the top, and only once', () => {
    const { selectors, dispatch } = launchStore();
    dispatch('ADD_GUEST_ADDRESS', address({ zipcode: '45402' }));
    dispatch('ADD_GUEST_ADDRESS', address({ zipcode: '45403' }));
    dispatch('ADD_GUEST_ADDRESS', address({ zipcode: '45402', phonenumber: '9375550100' }));
    expect(selectors.now().addressesGuest?.map(({ zipcode }) => zipcode)).toEqual(['45403', '45402']);
  });

  test.each<[ActionName, object]>([
    ['SET_DEFAULT_TIP', { defaultTip: true, userTip: false }],
    ['SET_USER_TIP', { defaultTip: false, userTip: true }],
  ])('%s stores who chose the tip', (type, expected) => {
    const { selectors, dispatch } = launchStore();
    dispatch(type, 'ignored');
    expect(selectors.now()).toMatchObject(expected);
  });

  test('a closed alert keeps its text', () => {
    const { selectors, dispatch } = launchStore();
    dispatch('OPEN_ALERT_MODAL', { title: 'Sold out' });
    dispatch('CLOSE_ALERT_MODAL');
    expect(selectors.now()).toMatchObject({ openAlert: false, alertContent: { title: 'Sold out' } });
  });

  test('SET_DASHBOARD_SEEN creates a new record of the same member', () => {
    const { selectors, dispatch } = launchStore();
    const user = new User({ email: 'ann@example.com' });
    dispatch('AUTHENTICATE', user);
    dispatch('SET_DASHBOARD_SEEN');
    expect(selectors.now().authentication).not.toBe(user);
    expect(selectors.now().authentication).toMatchObject({ email: 'ann@example.com', dashboardseen: true });
  });
});

test('the shell’s flags are undefined until an action sets them', () => {
  launchStore();
  const actions = TestBed.inject(LocalAppStateActions);
  const told: unknown[] = [];
  TestBed.inject(LocalAppStateSelectors).navFlyoutOpen.subscribe((open) => told.push(open));
  actions.setMobileMenuOpen(true);
  actions.setNavBarState(false);
  actions.setMobileMenuOpen(false);
  expect(told).toEqual([undefined, true, false]);
});
