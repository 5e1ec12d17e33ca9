import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, Router, provideRouter } from '@angular/router';
import { StoreLoaderService } from '../core/facade/store-loader.service';
import { AppState } from '../core/state/app-state';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { AppRoutes } from './app.routes';
import { Environment, changeSettings } from './settings/environment';

// Copies the settings to the core, as the start of the app does.
beforeEach(() => changeSettings(Environment));

/** Opens a URL with the app's routes, and returns the path of its route, such as "order/search/:query". */
async function open(address: string, state: Partial<Record<keyof AppState, unknown>> = {}): Promise<string> {
  TestBed.configureTestingModule({
    providers: [
      provideRouter(AppRoutes),
      { provide: AppStateSelectors, useValue: { now: () => state } },
      { provide: StoreLoaderService, useValue: { waitUntilCurrent: async () => true } },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  // A guard that refuses starts another navigation.
  await vi.waitFor(() => expect(router.currentNavigation()).toBeNull());
  const rows: string[] = [];
  for (let route: ActivatedRouteSnapshot | null = router.routerState.snapshot.root; route; route = route.firstChild) {
    if (route.routeConfig?.path) rows.push(route.routeConfig.path);
  }
  return rows.join('/');
}

const start = '';
const notFound = 'not-found';

test.each([
  ['/', start],
  ['/order', 'order'],
  ['/order/fries', 'order/:product'],
  ['/order/recent', 'order/recent'],
  ['/order/recent/order-details/o-1', 'order/recent/order-details/:id'],
  ['/order/arrival/o-1', 'order/arrival/:id'],
  ['/order/search/Springfield', 'order/search/:query'],
  ['/order/action/delivery', 'order/action/:action'],
  ['/order/actions/delivery', 'order/actions/:actions'],
  ['/order/x/delivery', 'order/:handoffMode/:action'],
  ['/location', 'location'],
  ['/location/find-a-location/Dayton', 'location/find-a-location/:query'],
  ['/location/main-st/menu', 'location/:slug/menu'],
  ['/location/main-st/menu/burgers', 'location/:slug/menu/:category'],
  ['/location/main-st', notFound],
  ['/menu/burgers', notFound],
  ['/sitemap', 'sitemap'],
  ['/dev', 'dev'],
  ['/dev/toolkit', 'dev/toolkit'],
  ['/account', notFound],
  ['/account/login', 'account/login'],
  ['/account/login/free-fries', 'account/login/:offerID'],
  ['/account/settings', start],
  ['/rewards', 'account/login'],
  ['/rewards/free-fries', 'account/login/:offerID'],
  ['/rewards/history?deep_link_sub1=check-in-store%3FrewardId%3D42', 'account/login/:offerID'],
  ['/oauth', 'oauth'],
  ['/oauth/callback?code=1', 'oauth/callback'],
  ['/no/such/page', notFound],
])('%s opens the route "%s"', async (address, row) => {
  expect(await open(address)).toBe(row);
});

test.each([
  ['/order/app-home', {}, 'order/app-home'],
  ['/order/app-home', { mobileAppSettings: { onboardingComplete: true } }, 'order/recent'],
  ['/order/dashboard', {}, start],
  ['/order/dashboard', { authentication: {} }, 'order/dashboard'],
  ['/order/recent/any/thing', { authentication: {} }, 'order/recent/:mode/:action'],
  ['/account/settings', { authentication: {} }, 'account/settings'],
  ['/rewards/history', { authentication: {} }, 'rewards/history'],
  ['/rewards/free-fries', { authentication: {} }, 'rewards/:offer'],
  ['/menu', {}, 'menu'],
  ['/menu/burgers/big', {}, 'menu/:category/:product'],
])('%s with %j ends at "%s"', async (address, state, row) => {
  expect(await open(address, state)).toBe(row);
});
