import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../facade/facade-fixture';
import { AppStateActionType as Type } from '../state/app-state';
import { WayBack } from './way-back.service';

const ORDER = '/order/recent/order-details/5?from=mail';

test.each([
  { seen: '/order/checkout', leads: '/order/checkout' },
  { seen: '/rewards/check-in-store?rewardId=301', leads: '/rewards/check-in-store?rewardId=301' },
  { seen: '/order/app-home', leads: '/order/recent' },
  { seen: '/', leads: null },
  { seen: '/location?_branch_match_id=1', leads: null },
  { seen: ORDER, by: 'ann', leads: null },
  { seen: ORDER, by: 'eve', leads: ORDER },
])('after $seen, a sign-in as Eve returns to $leads', ({ seen, by = '', leads }) => {
  const { dispatch } = facadeWith();
  const wayBack = TestBed.inject(WayBack);
  dispatch(Type.AUTHENTICATE, by ? member({ userId: by }) : null);
  wayBack.remember('/order/my-bag');
  wayBack.remember(seen);
  wayBack.remember('/account/login?from=order');
  dispatch(Type.AUTHENTICATE, member({ userId: 'eve' }));
  expect(wayBack.address()).toBe(leads);

  // At the next visit, the state still contains the page, but a sign-in must not return to it.
  sessionStorage.clear();
  dispatch(Type.SET_REDIRECT, seen);
  expect(wayBack.address()).toBeNull();
});
