import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideStore } from '@ngrx/store';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { guestWithAlerts } from '../../core/facade/facade-fixture';
import { Basket } from '../../core/models/basket.model';
import { User } from '../../core/models/user.model';
import { Settings } from '../../core/settings/settings';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppStateActionType as Type } from '../../core/state/app-state';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { dispatcher } from '../../core/state/dispatcher';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { rootReducers } from '../../core/state/root.reducers';
import { screenOf } from '../../core/util/screen-fixture';
import { OutsideServices } from '../analytics/outside-services.service';
import { changeSettings } from '../settings/environment';
import { CustomNavbarComponent } from './custom-navbar.component';

@Component({ template: '' })
class PageComponent {}

const ann = () => new User({ firstName: 'Ann', zipCode: '43055' });
const basket = (...quantities: number[]) =>
  new Basket({ id: 'b1', products: quantities.map((quantity, id) => ({ id, quantity })) });

async function setUp(address = '/', settings: Settings = {}) {
  changeSettings({ supportsAPIv5: true, guestOnly: false, ...settings });
  const guest = guestWithAlerts();
  const actions = {
    ...guest,
    setRedirect: (redirect: string | null) => dispatch(Type.SET_REDIRECT, redirect),
    userLoggedOut: vi.fn(async () => dispatch(Type.AUTHENTICATE, null)),
  };
  /** The member's first name at each report to the external services. */
  const told: (string | null | undefined)[] = [];
  const call = async () => {
    await new Promise((done) => setTimeout(done));
    told.push(TestBed.inject(AppStateSelectors).now().authentication?.firstname);
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      provideRouter(['account', '**'].map((path) => ({ path, component: PageComponent }))),
      { provide: AppStateActions, useValue: actions },
      { provide: NativeShellService, useValue: {} },
      { provide: OutsideServices, useValue: { call } },
    ],
  });
  const dispatch = TestBed.runInInjectionContext(dispatcher);
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  return { actions, dispatch, router, told, answer: guest.answer };
}

function draw() {
  const fixture = TestBed.createComponent(CustomNavbarComponent);
  const screen = screenOf(fixture);
  const texts = () =>
    [...screen.element.querySelectorAll('.account, .pill, .counter:not(.gone)')].map((part) =>
      part.textContent?.trim(),
    );
  return { ...screen, texts };
}

test.each([
  { who: 'a guest', shows: ['Sign In'] },
  { who: 'a member', isMember: true, points: 0, shows: ['Hi, Ann', '0'] },
  { who: 'a member whose balance is not known', isMember: true, shows: ['Hi, Ann', '–'] },
  { who: 'a guest with an empty basket', products: [], shows: ['Sign In'] },
  { who: 'a member with a full basket', isMember: true, points: 0, products: [2, 3], shows: ['Hi, Ann', '0', '5'] },
  { who: 'a guest in an app without members', guestOnly: true, products: [1], shows: ['1'] },
])('$who sees $shows', async ({ isMember, points, products, guestOnly, shows }) => {
  const { dispatch } = await setUp('/', { guestOnly });
  const { settle, texts } = draw();
  if (isMember) dispatch(Type.AUTHENTICATE, ann());
  if (points !== undefined) dispatch(Type.LOYALTY_POINTS, { currentPoints: points });
  if (products) dispatch(Type.SET_BASKET, basket(...products));
  await settle();
  expect(texts()).toEqual(shows);
});

test.each([
  { device: 'desktop', opens: '/' },
  { device: 'mobileweb', opens: '/order/recent' },
  { device: 'mobileweb', isKiosk: true, opens: '/' },
])('asks before the sign-out, then closes the menu and opens a page: %o', async ({ device, isKiosk, opens }) => {
  const { actions, dispatch, router, told, answer } = await setUp('/order/recent', { isKiosk });
  vi.spyOn(TestBed.inject(Platform), 'is').mockImplementation((name) => name === device);
  const menu = TestBed.inject(LocalAppStateSelectors).now;
  dispatch(Type.AUTHENTICATE, ann());
  const { control, settle, tap } = draw();
  TestBed.inject(LocalAppStateActions).setMobileMenuOpen(true);
  await vi.waitFor(() => control('Log Out'));

  await tap('Log Out');
  answer(false);
  await settle();
  expect(actions.userLoggedOut).not.toHaveBeenCalled();
  expect(menu().navFlyoutOpen).toBe(true);

  await tap('Log Out');
  answer(true);
  await vi.waitFor(() => expect(menu().navFlyoutOpen).toBe(false));
  expect(actions.userLoggedOut).toHaveBeenCalledOnce();
  expect(told).toEqual(['Ann']);
  expect(router.url).toBe(opens);
});

test('a link closes the menu, also one to the current page, unless the menu was opened during the navigation', async () => {
  const { router } = await setUp();
  const menu = TestBed.inject(LocalAppStateSelectors).now;
  const { settle } = draw();
  await settle();
  const onWay = router.navigateByUrl('/order/recent');
  TestBed.inject(LocalAppStateActions).setMobileMenuOpen(true);
  await onWay;
  expect(menu().navFlyoutOpen).toBe(true);
  await router.navigateByUrl('/rewards');
  expect(menu().navFlyoutOpen).toBe(false);
  TestBed.inject(LocalAppStateActions).setMobileMenuOpen(true);
  await router.navigateByUrl('/rewards');
  expect(menu().navFlyoutOpen).toBe(false);
});

test('on narrow screens, the menu covers the header, but not while its code is loading', async () => {
  vi.stubGlobal('innerWidth', 390);
  await setUp();
  const { element, control, settle } = draw();
  await settle();
  const isCovered = () => element.querySelector('.bar')!.hasAttribute('inert');
  TestBed.inject(LocalAppStateActions).setMobileMenuOpen(true);
  TestBed.tick();
  expect(isCovered()).toBe(false);
  await vi.waitFor(() => control('Join Now'));
  expect(isCovered()).toBe(true);
});

test('a member stays on the rewards page, and returns to the previous page after a sign-out in another tab', async () => {
  const { dispatch, router } = await setUp('/rewards');
  dispatch(Type.AUTHENTICATE, ann());
  dispatch(Type.SET_REDIRECT, '/location/main-st/menu');
  const { settle } = draw();
  await settle();
  expect(router.url).toBe('/rewards');

  dispatch(Type.AUTHENTICATE, null);
  await settle();
  expect(router.url).toBe('/location/main-st/menu');
});
