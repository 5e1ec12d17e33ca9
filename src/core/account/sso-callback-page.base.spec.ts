/*
 * Opens the callback page with a given query and compares the ordered log of calls and opened
 * paths with the expected one. `arrive` sets the provider, replaces the services with recording
 * stubs and creates the page, whose constructor starts the work. A test then answers the alerts
 * that block the page, and waits with `settle` before it checks the log.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideStore } from '@ngrx/store';
import { BehaviorSubject } from 'rxjs';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { guestWithAlerts, offline, restaurant } from '../facade/facade-fixture';
import { SharedComponentService } from '../handoff/shared-component.service';
import { GorvelLegacyIDPService } from '../identity/gorvel-legacy-idp.service';
import { OloIDPService } from '../identity/olo-idp.service';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { rootReducers } from '../state/root.reducers';
import { setSignInMarker } from '../util/sign-in-marker';
import { SsoCallbackPageBase } from './sso-callback-page.base';

@Component({ template: '' })
class Page extends SsoCallbackPageBase {
  protected override forgetAttempt(): void {
    // Nothing to delete.
  }
}

/**
 * The slug appears in the expected menu path, and `supportsdispatch` leads to the "dispatch" mode
 * in the log.
 */
const store = restaurant(1, { slug: 'main-street', supportsdispatch: true });

/** Opens the page with this query (for Azure: fragment). `log` lists the calls. */
async function arrive(ssoProvider: string, given: Record<string, string>, answers: Record<string, unknown> = {}) {
  // Must run before the component is created, because the page's constructor reads the provider to
  // choose between query and fragment. The settings object is shared, so each call sets the
  // provider again.
  Object.assign(CoreEnvironment, { ssoProvider, loggerLevels: [] });
  const log: string[] = [];
  const { openAlertModal, alerts, answer } = guestWithAlerts();
  const does =
    (name: string, usual?: unknown) =>
    async (...args: unknown[]) => {
      // Logs only non-empty strings among the arguments. `createBasket(store, null, 'dispatch',
      // address)` therefore becomes "createBasket dispatch", and a call with objects alone leaves
      // just its name.
      log.push([name, ...args.map((arg) => (typeof arg === 'string' ? arg : '')).filter(Boolean)].join(' '));
      const result = name in answers ? answers[name] : usual;
      // `offline` serves as a marker here: a test passes the function itself, and the stub throws
      // the failure that it creates.
      if (result === offline) throw offline();
      return result;
    };
  // One object stands in for all five services, so the method names must not collide. Some log
  // names differ from the method: `getOrCreateFromSocial` is logged as "whose", and
  // `showTimeModeSelection` as "time".
  const client = {
    locationByRef: does('locationByRef', store),
    getOrCreateFromSocial: does('whose', { firstname: 'Ann' }),
    authWithAccessCode: does('authWithAccessCode'),
    azureUserinfo: does('azureUserinfo', { contactNumber: '1' }),
    showTimeModeSelection: does('time'),
  };
  const actions = {
    openAlertModal,
    setRedirect: () => undefined,
    authenticate: does('authenticate'),
    // Runs the request directly, so the result or failure of `authWithAccessCode` reaches the page
    // unchanged.
    signInWith: (request: () => unknown) => request(),
    authenticateWithSocial: does('authenticateWithSocial'),
    siteTransferAuth: does('siteTransferAuth'),
    createBasket: does('createBasket'),
  };
  const useValue = client;
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers),
      ...[GorvelLocationService, OloIDPService, SharedComponentService, GorvelLegacyIDPService, GorvelSSOProvider].map(
        (provide) => ({ provide, useValue }),
      ),
      { provide: AppStateActions, useValue: actions },
      {
        provide: ActivatedRoute,
        useValue: {
          queryParams: new BehaviorSubject(given),
          fragment: new BehaviorSubject(new URLSearchParams(given).toString()),
        },
      },
      { provide: Router, useValue: { navigateByUrl: async (path: string) => log.push(path) } },
    ],
  });
  const fixture = TestBed.createComponent(Page);
  // The page counts as finished when the last entry is a path or contains "time". A menu path
  // already matches before "time" is logged, so tests that expect both must wait for the whole log
  // as well.
  const settle = () => vi.waitFor(() => expect(log.at(-1)).toMatch(/^\/|time/));
  return { fixture, log, alerts, answer, settle };
}

// Keeps whatever a test has stored, such as a sign-in marker, from affecting the next test.
afterEach(() => localStorage.clear());

test.each(['THANX', 'PUNCHH', 'COGNITO', 'AZURE'])(
  '%s: a code or token that was not requested here is refused',
  async (kind) => {
    // Azure also needs an access token, because the page ignores an Azure return without one and
    // nothing would be logged.
    const { log, alerts, settle } = await arrive(kind, { code: 'c', ...(kind === 'AZURE' && { access_token: 't' }) });
    await settle();
    // The log holds no authentication call, which shows that the refusal comes before the code or
    // token is used. The login page opens before the alert, so the test can settle without an
    // answer.
    expect(log).toEqual(['/account/login']);
    await vi.waitFor(() => expect(alerts().at(-1)?.description).toEqual(['Please sign in again.']));
  },
);

test.each([
  ['THANX', ['authenticate', '/location']],
  ['AZURE', ['azureUserinfo t', 'authenticateWithSocial', '/location']],
])('%s: a requested code or token signs the member in', async (kind, expected) => {
  // Marks a sign-in as started here. Without it, the same parameters would lead to the login page,
  // as in the test above.
  setSignInMarker('https://id.example/');
  const { log, settle } = await arrive(kind, { code: 'c', access_token: 't' });
  await settle();
  expect(log).toEqual(expected);
});

test('a refused code is reported, and the guest stays signed out', async () => {
  setSignInMarker('https://id.example/');
  const { log, alerts, answer, settle } = await arrive('COGNITO', { code: 'c' }, { authWithAccessCode: offline });
  await vi.waitFor(() => expect(alerts().at(-1)?.title).toBe('Unable To use External Sign On'));
  // Here the alert comes before the navigation, so `settle` would time out if the alert were not
  // answered first.
  answer(true);
  await settle();
  expect(log).toEqual(['authWithAccessCode c', '/']);
});

const MENU = ['locationByRef 7', 'createBasket dispatch', '/location/main-street/menu', 'time'];

// The first row goes straight to the recent orders and starts no basket. The second has no
// `go_to`, so the order data is used after the sign-in. The third declines: `siteTransferAuth` is
// missing from its log, and `go_to` is ignored in favor of the order.
test.each([
  [true, { go_to: 'recent' }, ['whose', 'siteTransferAuth', '/order/recent']],
  [true, { loc_extref: '7', street_address: '1 Oak Ave' }, ['whose', 'siteTransferAuth', ...MENU]],
  [false, { go_to: 'recent', loc_extref: '7', street_address: '1 Oak Ave' }, ['whose', ...MENU]],
])('a member from another site confirms the account (%s), and continues', async (isHers, given, expected) => {
  const { log, alerts, answer, settle } = await arrive('NONE', { access_token: 't', ...given });
  await vi.waitFor(() => expect(alerts().at(-1)?.title).toBe('Continue as Ann?'));
  answer(isHers);
  await settle();
  await vi.waitFor(() => expect(log).toEqual(expected));
});

// The query has no street address, so no delivery mode is passed and the log shows a bare
// "createBasket".
test('an order that cannot be started is reported, and the order page opens', async () => {
  const { log, alerts, answer, settle } = await arrive('NONE', { loc_extref: '7' }, { createBasket: offline });
  await vi.waitFor(() => expect(alerts().at(-1)?.title).toBe("Sorry, something's wrong"));
  answer(true);
  await settle();
  expect(log).toEqual(['locationByRef 7', 'createBasket', '/order']);
});
