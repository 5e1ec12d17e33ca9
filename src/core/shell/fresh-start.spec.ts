/*
 * Runs `FreshStartService` with a real router and checks what the next guest at a kiosk finds.
 * `beginRun` clears what an interrupted run left behind and starts to watch the navigations. The
 * later tests depend on that watch: one opens a page while a sign-in is pending, the other tells a
 * tap on the logo from a redirect.
 */
import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, provideRouter, Router } from '@angular/router';
import { firstValueFrom, ReplaySubject } from 'rxjs';
import { basketAt, facadeWith, member } from '../facade/facade-fixture';
import { Login } from '../models/credential.model';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { FreshStartService, isFreshStart } from './fresh-start';
import { sendElsewhere } from './send-elsewhere';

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
    // Sets the address without a navigation, as if the browser had loaded this page.
    address.go(at);
    TestBed.inject(FreshStartService).beginRun();
    // Don't wait, because the first page and the first requests follow immediately.
    expect(now()).toMatchObject({ authentication: null, basket: null, leftBasket: null, redirect: null });
    expect(address.path() || '/').toBe('/');
    expect(local.getVisitedPageArray(), 'products whose combo the guest was offered').toEqual([]);
  },
);

// Only the first row ends the session: on "/", without food and with an update under way,
// `receiveGuest` calls `forgetMember`, so the late response signs nobody in. Food in the bag or
// another address keeps the sign-in.
test.each([
  ['the first page', '/', {}, false],
  ['the first page with food in the bag', '/', { products: [{ id: 1 }], subtotal: 9 }, true],
  ['the menu', '/menu', {}, true],
])('who opens %s of a kiosk before their sign-in has a response', async (_, url, bag, isSignedIn) => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const late = new ReplaySubject<unknown>(1);
  const { actions, now, dispatch, sent } = facadeWith({ login: () => firstValueFrom(late), getBasket: basketAt(101) });
  // Must precede the basket and the sign-in, because it also forgets the guest.
  TestBed.inject(FreshStartService).beginRun();
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/account/login');
  dispatch('SET_BASKET', basketAt(101, bag));
  const signingIn = actions.authenticate(new Login({}));
  // The page must open while the sign-in is under way, or there would be nothing to end.
  await vi.waitFor(() => expect(sent).toContain('login'));
  await router.navigateByUrl(url);
  late.next(member());
  await signingIn;
  expect(!!now().authentication).toBe(isSignedIn);
});

test('a tap on the logo of the first page opens a new one, but not a tap on the empty bag', async () => {
  const toFirstPage = () => sendElsewhere(TestBed.inject(Router), ['/']);
  const routes = [
    { path: 'bag', canActivate: [toFirstPage], children: [] },
    { path: '**', children: [] },
  ];
  TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
  facadeWith();
  TestBed.inject(FreshStartService).beginRun();
  const router = TestBed.inject(Router);
  let newPages = 0;
  router.events.subscribe((event) => event instanceof NavigationEnd && isFreshStart(router) && newPages++);
  await router.navigateByUrl('/');
  // The guard cancels this navigation, and the one to "/" is then skipped, because that page is
  // already open. A skip right after a cancellation keeps the page.
  await router.navigateByUrl('/bag');
  expect(newPages).toBe(0);
  // This skip follows no cancellation, so `openNew` reloads the page with a `FreshStart`.
  await router.navigateByUrl('/');
  await vi.waitFor(() => expect(newPages).toBe(1));
});
