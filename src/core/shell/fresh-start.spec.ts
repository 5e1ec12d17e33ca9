import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { basketAt, facadeWith, member } from '../facade/facade-fixture';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { FreshStartService } from './fresh-start';

test.each(['/order/checkout', '/location/main-street/menu'])(
  'a kiosk that restarts at %s opens its first page, without the member and the bag',
  (at) => {
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    const { now, dispatch } = facadeWith();
    dispatch('SET_LEFT_BASKET', { id: 'b0', member: 'ann' });
    dispatch('AUTHENTICATE', member());
    dispatch('SET_BASKET', basketAt(101));
    dispatch('SET_REDIRECT', '/order/checkout');
    const local = TestBed.inject(LocalAppStateActions);
    local.setVisitedPageArray('smoky-bacon');
    const address = TestBed.inject(Location);
    address.go(at);
    TestBed.inject(FreshStartService).beginRun();
    // Don't wait, because the first page and the first requests follow immediately.
    expect(now()).toMatchObject({ authentication: null, basket: null, leftBasket: null, redirect: null });
    expect(address.path() || '/').toBe('/');
    expect(local.getVisitedPageArray(), 'products whose combo the guest was offered').toEqual([]);
  },
);
