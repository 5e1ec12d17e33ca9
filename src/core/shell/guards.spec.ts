import { Location } from '@angular/common';
import { Component, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CanActivate, Router, provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { AuthenticatedGuard } from './authenticated.guard';
import { CompleteProfileGuard } from './complete-profile.guard';
import { CurbsideFieldsGuard } from './curbside-fields.guard';
import { FailedMenu, GlobalMenuGuard } from './global-menu.guard';
import { LastSessionOrderGuard } from './last-session-order.guard';
import { LegacyProductRouteGuard } from './legacy-product-route.guard';
import { MobileAppGuard } from './mobile-app.guard';
import { OnboardingGuard } from './onboarding.guard';

@Component({ template: '' })
class Page {}

function start(guard: Type<CanActivate>, state: object, isHybrid = false) {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'guarded/:category/:product', component: Page, canActivate: [guard] },
        { path: '**', component: Page },
      ]),
      { provide: AppStateSelectors, useValue: { now: () => state } },
      { provide: Platform, useValue: { is: () => isHybrid } },
    ],
  });
  return TestBed.inject(Router);
}

/** Waits for the navigation that a guard has started. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 10));
const open = async (router: Router, address: string) => {
  await router.navigateByUrl(address);
  await settle();
};

const GUARDED = '/guarded/burgers/big';
const selectedLocation = { slug: 'main-st' };

function curbside(deliverymode: HandoffMode, label: string, value = '') {
  const field = { isrequired: true, scope: 'curbside', label, value };
  return { basket: new Basket({ deliverymode, customfields: [field] }) };
}

test.each<[Type<CanActivate>, object, Settings, string]>([
  [GlobalMenuGuard, {}, { globalMenuId: 1, globalMenuAutoRedirect: true }, GUARDED],
  [GlobalMenuGuard, {}, { globalMenuAutoRedirect: true }, '/'],
  [GlobalMenuGuard, { basket: {}, selectedLocation }, { globalMenuAutoRedirect: true }, '/location/main-st/menu'],
  [
    GlobalMenuGuard,
    { basket: { restaurant: { slug: 'elm-st' } } },
    { globalMenuAutoRedirect: true },
    '/location/elm-st/menu',
  ],
  [GlobalMenuGuard, { basket: {} }, { globalMenuId: 1, globalMenuAutoRedirect: true }, '/'],
  [LegacyProductRouteGuard, {}, {}, GUARDED],
  [LegacyProductRouteGuard, { selectedLocation }, {}, '/location/main-st/menu/burgers/big'],
  [CurbsideFieldsGuard, {}, {}, GUARDED],
  [CurbsideFieldsGuard, curbside('curbside', 'Colour'), {}, '/order/my-bag'],
  [CurbsideFieldsGuard, curbside('curbside', 'Colour', 'red'), {}, GUARDED],
  [CurbsideFieldsGuard, curbside('curbside', 'Other colour'), {}, GUARDED],
  [CurbsideFieldsGuard, curbside('pickup', 'Colour'), {}, GUARDED],
  [CurbsideFieldsGuard, { basket: new Basket({ deliverymode: 'dispatch' }) }, {}, '/order/actions/delivery'],
  [AuthenticatedGuard, {}, {}, '/'],
  [AuthenticatedGuard, { authentication: {} }, {}, GUARDED],
  [AuthenticatedGuard, { authentication: {} }, { guestOnly: true }, '/'],
  [LastSessionOrderGuard, {}, {}, '/order/recent'],
  [LastSessionOrderGuard, { lastSessionOrder: {} }, {}, GUARDED],
  [CompleteProfileGuard, { sessionmUser: {} }, { ssoProvider: 'COGNITO', requireCompleteProfile: true }, GUARDED],
  [CompleteProfileGuard, {}, { ssoProvider: 'SESSIONM', requireCompleteProfile: true }, GUARDED],
  [
    CompleteProfileGuard,
    { sessionmUser: { user_profile: { favorite_location_1: '7', accepted_terms: true } } },
    { ssoProvider: 'SESSIONM', requireCompleteProfile: true },
    '/account/complete-profile',
  ],
])('%o with %j and %j opens %s', async (guard, state, given, landing) => {
  Object.assign(CoreEnvironment, given);
  const router = start(guard, state);
  await open(router, GUARDED);
  expect(router.url).toBe(landing);
});

test.each([
  { guard: OnboardingGuard, isMobileApp: true, isHybrid: true, state: {}, landing: '/order/app-home' },
  { guard: OnboardingGuard, isMobileApp: false, isHybrid: false, state: {}, landing: GUARDED },
  {
    guard: OnboardingGuard,
    isMobileApp: true,
    isHybrid: true,
    state: { mobileAppSettings: { onboardingComplete: true } },
    landing: GUARDED,
  },
  { guard: MobileAppGuard, isMobileApp: true, isHybrid: true, state: {}, landing: GUARDED },
  { guard: MobileAppGuard, isMobileApp: true, isHybrid: false, state: {}, landing: '/' },
])('$guard on a device (phone app: $isMobileApp, native: $isHybrid) opens $landing', async (row) => {
  Object.assign(CoreEnvironment, { isMobileApp: row.isMobileApp, requireOnBoarding: true });
  const router = start(row.guard, row.state, row.isHybrid);
  await open(router, GUARDED);
  expect(router.url).toBe(row.landing);
});

test('opens the restaurant’s menu instead, but not if it failed to load', async () => {
  Object.assign(CoreEnvironment, { globalMenuAutoRedirect: true });
  const router = start(GlobalMenuGuard, { basket: {}, selectedLocation });
  await open(router, '/location/main-st/menu/burgers');
  await open(router, GUARDED);
  expect(router.url).toBe('/location/main-st/menu');
  await router.navigateByUrl(GUARDED, { info: new FailedMenu('main-st') });
  await settle();
  expect(router.url).toBe('/');
});

test('after Back has opened a refused page, the next Back opens the page before it', async () => {
  const state: { authentication?: object } = { authentication: {} };
  const router = start(AuthenticatedGuard, state);
  const location = TestBed.inject(Location);
  router.setUpLocationChangeListener();
  await open(router, '/before');
  await open(router, GUARDED);
  await open(router, '/after');
  delete state.authentication;

  location.back();
  await settle();
  expect(router.url).toBe('/');
  location.back();
  await settle();
  expect(router.url).toBe('/before');
});
