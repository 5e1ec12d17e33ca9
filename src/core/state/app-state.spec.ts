import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { Basket } from '../models/basket.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { User } from '../models/user.model';
import { AppStateActionType as Type } from './app-state';
import { AppStateSelectors } from './app-state-selectors.service';
import { LocalAppStateActions } from './local-app-state-actions.service';
import { LocalAppStateSelectors } from './local-app-state-selectors.service';
import { rootReducers } from './root.reducers';
import { storeConfig } from './store-config';

function setUp() {
  TestBed.configureTestingModule({ providers: [provideStore(rootReducers, storeConfig)] });
  const store = TestBed.inject(Store);
  return {
    selectors: TestBed.inject(AppStateSelectors),
    dispatch: (type: string, payload?: unknown) => store.dispatch({ type, payload }),
  };
}

const address = (data: Partial<UserDeliveryAddress>) =>
  new UserDeliveryAddress({ streetaddress: '1 Main St', ...data });

describe('main slice', () => {
  test('a stream tells its value at once and then only what is new to its field', () => {
    const { selectors, dispatch } = setUp();
    const basket = new Basket({ id: 'b1' });
    const told: unknown[] = [];
    selectors.basket.subscribe((value) => told.push(value));

    dispatch(Type.SET_BASKET, basket);
    dispatch(Type.SET_REDIRECT, '/bag');
    dispatch('SOMETHING_ELSE', 1);
    dispatch(Type.SET_BASKET, null);

    expect(told).toEqual([undefined, basket, null]);
  });

  test('a dispatch shows at once in the snapshot', () => {
    const { selectors, dispatch } = setUp();
    expect(selectors.now()).toMatchObject({ confirmAlert: false, curbsideArrivalOrders: [] });
    dispatch(Type.BASKET_TRANSFER, new Basket({ id: 'b2', itemsnottransferred: ['Iced Tea'] }));
    expect(selectors.now()).toMatchObject({ basket: { id: 'b2' }, itemsnottransferred: ['Iced Tea'] });
  });

  test('a guest address comes first and only once, whatever else was typed with it', () => {
    const { selectors, dispatch } = setUp();
    dispatch(Type.ADD_GUEST_ADDRESS, address({ zipcode: '45402' }));
    dispatch(Type.ADD_GUEST_ADDRESS, address({ zipcode: '45403' }));
    dispatch(Type.ADD_GUEST_ADDRESS, address({ zipcode: '45402', phonenumber: '9375550100' }));
    expect(selectors.now().addressesGuest?.map(({ zipcode }) => zipcode)).toEqual(['45403', '45402']);
  });

  test.each([
    [Type.SET_DEFAULT_TIP, { defaultTip: true, userTip: false }],
    [Type.SET_USER_TIP, { defaultTip: false, userTip: true }],
  ])('%s says whose tip it is', (type, expected) => {
    const { selectors, dispatch } = setUp();
    dispatch(type, 'ignored');
    expect(selectors.now()).toMatchObject(expected);
  });

  test('a closed alert keeps its text', () => {
    const { selectors, dispatch } = setUp();
    dispatch(Type.OPEN_ALERT_MODAL, { title: 'Sold out' });
    dispatch(Type.CLOSE_ALERT_MODAL);
    expect(selectors.now()).toMatchObject({ openAlert: false, alertContent: { title: 'Sold out' } });
  });

  test('having seen the dashboard makes a new user of the same member', () => {
    const { selectors, dispatch } = setUp();
    const user = new User({ email: 'ann@example.com' });
    dispatch(Type.AUTHENTICATE, user);
    dispatch(Type.SET_DASHBOARD_SEEN);
    expect(selectors.now().authentication).not.toBe(user);
    expect(selectors.now().authentication).toMatchObject({ email: 'ann@example.com', dashboardseen: true });
  });
});

test('the flags of the shell start unset and follow their actions', () => {
  setUp();
  const actions = TestBed.inject(LocalAppStateActions);
  const told: unknown[] = [];
  TestBed.inject(LocalAppStateSelectors).navFlyoutOpen.subscribe((open) => told.push(open));
  actions.setMobileMenuOpen(true);
  actions.setNavBarState(false);
  actions.setMobileMenuOpen(false);
  expect(told).toEqual([undefined, true, false]);
});
