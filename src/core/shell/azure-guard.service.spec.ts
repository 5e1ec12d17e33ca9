/*
 * Checks which Azure pages the guard opens above the phone app, and how the guest gets back.
 * `start` fills the shared `CoreEnvironment` and fakes the browser and the router. The tests then
 * send addresses through `loadStart`, as if the browser were loading these pages.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { Subject } from 'rxjs';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import { rootReducers } from '../state/root.reducers';
import { takeSignInMarker } from '../util/sign-in-marker';
import { AzureGuardService } from './azure-guard.service';

const SETTINGS: Settings = {
  azure: true,
  guestOnly: false,
  azureResponseType: 'token',
  azureClientId: 'app',
  azureEndpoint: 'https://id.example/in?p=1',
  azureSignupEndpoint: 'https://id.example/up?p=1',
  azureLogoutEndpoint: 'https://id.example/out?p=1',
  azureRedirectUri: 'https://app.example/oauth/callback',
  azureLogoutRedirectUri: 'https://app.example/bye',
};

function start(settings: Settings = {}) {
  // `CoreEnvironment` is one object for all tests, so the defaults are assigned again before a
  // test's own `settings`, which win because they come last.
  Object.assign(CoreEnvironment, SETTINGS, { isMobileApp: true }, settings);
  const loadStart = new Subject<string>();
  const browser = { open: vi.fn(() => ({ loadStart, close: vi.fn() })) };
  const router = { navigateByUrl: vi.fn(), navigate: vi.fn(), currentNavigation: () => null };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      { provide: InAppBrowser, useValue: browser },
      { provide: Router, useValue: router },
    ],
  });
  return { guard: TestBed.inject(AzureGuardService), loadStart, browser, router };
}

test('opens the sign-in above the phone app, then returns to the app', () => {
  const { guard, loadStart, browser, router } = start();
  expect(guard.canActivate({ data: { isSignUp: true } })).toBe(false);
  const [address] = browser.open.mock.lastCall as unknown as [string];
  // The endpoint already has a query, so the parameters must follow with "&", and the redirect
  // address must be encoded.
  expect(address).toBe(
    'https://id.example/up?p=1&response_type=token&client_id=app&redirect_uri=https%3A%2F%2Fapp.example%2Foauth%2Fcallback',
  );
  expect(takeSignInMarker()).toBe(true);
  // The sign-in page's own address contains the callback address as an encoded parameter. Loading
  // it must not count as the return.
  loadStart.next(address);
  expect(router.navigateByUrl).not.toHaveBeenCalled();
  loadStart.next('https://app.example/oauth/callback#access_token=t');
  // The router gets the path without the host, but with the fragment, because that carries the
  // token.
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/oauth/callback#access_token=t');
});

test('opens the sign-out, then returns to the app', () => {
  const { guard, loadStart, router } = start();
  guard.logout();
  loadStart.next('https://app.example/bye');
  // No page to return to was stored in the state, so `logout` falls back to `/location`.
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/location');
});

test('opens no sign-in if the app is only for guests, or for other brands', () => {
  const { guard, browser, router } = start({ guestOnly: true });
  expect(guard.canActivate({ data: {} })).toBe(false);
  expect(router.navigate).toHaveBeenCalledWith(['/'], expect.anything());
  // The guard reads the settings at each call, so this change affects the existing instance. With
  // `azure` off, the route opens normally.
  Object.assign(CoreEnvironment, { guestOnly: false, azure: false });
  expect(guard.canActivate({ data: {} })).toBe(true);
  expect(browser.open).not.toHaveBeenCalled();
});
