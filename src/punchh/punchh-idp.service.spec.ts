/*
 * Tests sign-up, password sign-in and social sign-in of the loyalty identity client against a fake
 * platform. The tests call `start` for a new fake and client, then check the returned user, the
 * requests sent and the app's state. Together they pin down which paths go on to the ordering
 * platform and which stop before it.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { FakePlatform } from '../core/api/platform-fixture';
import { PunchhLogin, SocialLoginRequest } from '../core/models/credential.model';
import { PunchhAppleConnect, PunchhAuthResult } from '../core/models/punchh-auth.model';
import { CoreEnvironment } from '../core/settings/core-environment';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { rootReducers } from '../core/state/root.reducers';
import { PunchhIDPService } from './punchh-idp.service';

const SESSION = { access_token: { token: 'at', refresh_token: 'rt' }, user: { first_name: 'Ann', phone: '937' } };

function start() {
  // `CoreEnvironment` is one shared object, so the settings are written before the service is
  // injected. With `supportsAPIv5` off, its constructor logs no warning.
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, oauthProvider: 'brand', supportsAPIv5: false });
  const platform = new FakePlatform({
    'POST /punchhv2': SESSION,
    'POST /apple/signin': SESSION,
    'POST /users/getorcreate': { authtoken: 'tok' },
    'GET /users/tok': { authtoken: 'tok' },
  });
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore(rootReducers)] });
  return { platform, idp: TestBed.inject(PunchhIDPService), now: TestBed.inject(AppStateSelectors).now };
}

test('a loyalty member is also signed in to the ordering platform', async () => {
  const { platform, idp, now } = start();
  const user = await idp.login(new PunchhLogin({ email: 'a@b.c', password: 'p' }));
  expect(user).toMatchObject({ authtoken: 'tok', access_token: 'at', loyaltyProfile: { first_name: 'Ann' } });
  expect(now().punchhUser).toMatchObject({ first_name: 'Ann' });
  // The second request is the one to the ordering platform: the loyalty token `at` goes out as
  // `providertoken`, and the phone number 937 as `contactnumber`.
  expect(platform.sent[1].body).toMatchObject({ provider: 'brand', providertoken: 'at', contactnumber: '937' });
});

test('with `createOnly`, a new member is not signed in', async () => {
  const { platform, idp, now } = start();
  expect(await idp.createUser({}, null, true)).toBeInstanceOf(PunchhAuthResult);
  // A single request shows that the sign-in to the platform was skipped.
  expect(platform.lines).toEqual(['POST /punchhv2/create']);
  expect(now().punchhUser).toBeFalsy();
});

// A row holds the account, the first request it must cause and the loyalty token expected in the
// state. Google isn't linked to a loyalty account, so its token is null.
test.each([
  [new PunchhAppleConnect({ state: 's' }), 'POST /apple/signin', 'at'],
  [new SocialLoginRequest({ provider: 'FACEBOOK', providertoken: 'f' }), 'POST /punchhv2/facebook', 'at'],
  [new SocialLoginRequest({ provider: 'google', providertoken: 'g' }), 'POST /users/getorcreate', null],
])('an account of another service is linked to a loyalty account if possible: %o', async (social, first, token) => {
  const { platform, idp, now } = start();
  expect(await idp.getOrCreateFromSocial(social)).toMatchObject({ authtoken: 'tok', access_token: token });
  expect(platform.lines[0]).toBe(first);
  expect(now().authenticationOauth?.access_token ?? null).toBe(token);
});
