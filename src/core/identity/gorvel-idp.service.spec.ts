/*
 * Runs the identity client against a fake platform and a real store. `start` wires both together,
 * and `signIn` also puts a member and a token into the state. The tests then compare the requests
 * in `platform.sent`, the returned member and the state. Expiry times are calculated from `now`,
 * the instant at which the clock is frozen. Much of the code is about token renewal, including
 * renewals that overlap with a sign-out or with another tab, which is played by writing to
 * `localStorage`.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { FakeAnswer, FakePlatform } from '../api/platform-fixture';
import { ResponseCache } from '../api/response-cache.service';
import { AuthToken, OAuthToken, fetchTokenCipher } from '../models/auth-token.model';
import { PendingProfileVerification } from '../models/credential.model';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { ActionName } from '../state/dispatcher';
import { rootReducers } from '../state/root.reducers';
import { PERSISTED_STATE_KEY } from '../state/kept-state';
import { storeConfig } from '../state/store-config';
import { GorvelIDPService } from './gorvel-idp.service';

/**
 * `punchh: true` makes `stripNullValues` drop `favouriteLocationIds` from every body that it
 * handles, even if the field has a value.
 */
const production = {
  ...{ apiBaseUrl: FakePlatform.BASE, supportsAPIv5: true, ssoProvider: 'COGNITO', loyaltyProvider: 'PUNCHH' },
  punchh: true,
};
const now = Date.parse('2026-12-21T12:00:00Z');
/**
 * Serves as the platform's response and, in `signIn`, as the source of the stored member. The
 * `userguid` comes from `profiles.olo.userId`, so the first test expects `m-1` and not `u-1`.
 */
const answer = {
  userId: 'u-1',
  authToken: { token: 'tk9a', expiresAt: now + 180_000, refreshToken: 'rf7c' },
  profiles: { olo: { userId: 'm-1' }, punchh: { firstName: 'Ann', email: 'ann@example.com' } },
};

function start(answers: Record<string, FakeAnswer>) {
  const platform = new FakePlatform(answers);
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore(rootReducers, storeConfig)] });
  const store = TestBed.inject(Store);
  const put = (type: ActionName, payload: unknown) => store.dispatch({ type, payload });
  // Kept as a function, so that each `state()` in a test reads the state at that moment, not at
  // the start.
  const state = TestBed.inject(AppStateSelectors).now;
  return { platform, put, state, idp: TestBed.inject(GorvelIDPService) };
}

/** Signs in a member whose token expires in `seconds`. */
function signIn(answers: Record<string, FakeAnswer>, seconds: number) {
  const app = start(answers);
  // Expiry is in milliseconds: 59 seconds become `now + 59_000`, and a negative number gives a
  // token that has already expired.
  const token = new OAuthToken({ token: 'old', expiresAt: now + seconds * 1000, refreshToken: 'rf0' });
  // The state holds the token twice. Renewal decides by `authenticationOauth`, while
  // `authentication` holds the member, so both have to start with the same token.
  app.put('AUTHENTICATE_OAUTH', token);
  app.put('AUTHENTICATE', new User({ ...answer, authToken: token }));
  return app;
}

beforeAll(fetchTokenCipher);
beforeEach(() => {
  Object.assign(CoreEnvironment, production);
  // Only `Date` is replaced. Expiry can be calculated to the second, while real timers keep
  // running for anything that waits on them.
  vi.useFakeTimers({ now, toFake: ['Date'] });
});
test('a sign-in returns the member with a token, and sends the id of the basket', async () => {
  const { platform, put, idp } = start({ 'POST /profiles/login': answer });
  put('SET_BASKET', { id: 'b-1' });
  // The `&` in the challenge has to arrive as `%26`, because otherwise it would start another
  // query parameter.
  const user = await idp.login({ email: 'ann@example.com', password: 'secret' }, 'a&b');
  expect(user).toMatchObject({ firstname: 'Ann', userguid: 'm-1', authToken: { token: 'tk9a' } });
  expect(await user.authToken?.getRefreshToken()).toBe('rf7c');
  // Comparing the whole list also proves that a single request was sent. Its marks come from
  // `CHANGE`, whose `refresh` shows up as `update-cache=1`.
  expect(platform.sent).toEqual([
    {
      line: 'POST /profiles/login?challenge_response=a%26b',
      marks: 'ttl=600 key=gorvel-user update-cache=1',
      body: { email: 'ann@example.com', password: 'secret', basketId: 'b-1' },
    },
  ]);
});

test('a refused sign-in rejects with the response of the platform', async () => {
  // A bare number as the answer is a failure with that status. Later tests use 0 for a response
  // that got lost.
  const { idp } = start({ 'POST /profiles/login': 400 });
  await expect(idp.login({ login: 'ann@example.com', password: 'wrong' })).rejects.toMatchObject({ status: 400 });
});

test('a sign-up that needs a code does not sign in', async () => {
  const { idp, platform, state } = start({ 'POST /profiles': { userId: 'u-2', deliveryMedium: 'EMAIL' } });
  const pending = await idp.createUser(new GorvelProfile({ email: 'bo@example.com', zipCode: '', phone: null }));
  expect(pending).toEqual(new PendingProfileVerification({ userId: 'u-2', deliveryMedium: 'EMAIL' }));
  // The empty `zipCode` and the null `phone` are removed before sending. `basketId` is undefined
  // here, which `toEqual` ignores.
  expect(platform.sent[0].body).toEqual({ email: 'bo@example.com' });
  expect(state().authentication).toBeUndefined();
});

test('an update sends the fields of the form that are not empty', async () => {
  const { platform, idp } = start({ 'PUT /profiles': answer });
  // `false` is a real choice and has to be sent. Only null and empty text are removed, so `zip`
  // disappears and `marketingsms` stays.
  const form = { firstname: 'Ann', zip: '', marketingsms: false, favourite_location_ids: '101' };
  await idp.updateUser(new LoyaltyContactProfile(form));
  expect(JSON.parse(JSON.stringify(platform.sent[0].body))).toEqual({
    ...{ firstName: 'Ann', smsOptIn: false, marketingSms: false, favouriteLocationExtrefs: '101' },
  });
});

// Each row holds the change, the profile that is stored on the platform, and the expected outcome.
// Where the stored profile does not show the change, the original failure with status 0 comes
// back.
test.each([
  ['saved', { lastName: 'Lee' }, { lastName: 'Lee' }, { lastname: 'Lee' }],
  ['unchanged', { lastName: 'Lee' }, { lastName: 'Reed' }, { status: 0 }],
  ['with new terms', { termsAndConditions: true }, { termsAcceptDate: '2026' }, { termsAcceptDate: '2026' }],
  ['with older terms', { termsAndConditions: true }, { termsAcceptDate: '2020' }, { status: 0 }],
])('after a lost response, the stored profile decides on success: %s', async (_, change, kept, told) => {
  const withProfile = (punchh: object) => ({ ...answer, profiles: { punchh } });
  const { idp, put } = start({ 'PUT /profiles': 0, 'GET /profiles': withProfile(kept) });
  // The earlier date is what `hasChanges` compares with: 2026 differs from 2020 and counts as
  // accepted, 2020 does not. Without this member, both rows about terms would count as saved.
  put('AUTHENTICATE', new User(withProfile({ termsAcceptDate: '2020' })));
  // Turns a rejection into a value, so that one expectation fits rows that succeed and rows that
  // fail.
  const outcome = await idp.updateUser(new GorvelProfile(change)).catch((failure: unknown) => failure);
  expect(outcome).toMatchObject(told);
});

test('a phone sends its push tokens, also if one is null', async () => {
  // Has to be set before `start`, because the constructor looks up the installed app only on a
  // phone. `getPushTokens` returns nothing elsewhere.
  CoreEnvironment.isMobileApp = true;
  const { platform, put, idp } = start({});
  put('PUSH_TOKENS', { apnToken: null, gcmToken: 'g-1', gcmTokenReadability: true });
  await idp.logout();
  expect(platform.sent[0]).toMatchObject({ line: 'DELETE /profiles/logout', marks: 'clear=1' });
  expect(platform.sent[0].body).toEqual({ apnToken: null, gcmToken: 'g-1', gcmTokenReadability: true });
});

// The second row names no provider, yet its nested `user` leads to `apple`, and the redirect
// address is read from the JSON in `state`. In the third row `state` is no JSON, which must not
// make the sign-in fail.
test.each([
  [
    { provider: 'Facebook', redirectUri: 'https://a.test' },
    { provider: 'facebook', redirectUri: 'https://a.test' },
  ],
  [
    { user: { external_source_id: 'id', authorization_code: 'c' }, state: '{"redirect_uri":"https://b.test"}' },
    { provider: 'apple', providerToken: 'c', providerUserId: 'id', redirectUri: 'https://b.test' },
  ],
  [
    { provider: 'google', providertoken: 't', state: 'no JSON' },
    { provider: 'google', providerToken: 't' },
  ],
])('signs in with the account of another service: %j', async (social, body) => {
  const { platform, idp } = start({});
  await idp.getOrCreateFromSocial(social);
  expect(JSON.parse(JSON.stringify(platform.sent[0].body))).toEqual(body);
});

/**
 * Lasts 180 seconds, so a tab that takes over this token does not find it due again.
 */
const renewed = { token: 'new', expiresAt: now + 180_000, refreshToken: 'rf1' };

// 61 and 59 seconds lie on either side of the limit for a token that expires soon. The last row is
// not due, but is renewed because it was refused.
test.each([
  [61, false, 0],
  [59, false, 1],
  [-1, false, 1],
  [100, true, 1],
])('a token with %i seconds left, refused: %s, is renewed %i times', async (seconds, force, times) => {
  const { platform, state, idp } = signIn({ 'POST /profiles/refresh': renewed }, seconds);
  // Both calls start before an answer arrives. They have to share one request, so the expected
  // count is 1 and not 2.
  const users = await Promise.all([idp.refreshAuthentication(force), idp.refreshAuthentication(force)]);
  expect(platform.sent).toHaveLength(times);
  const token = times ? 'new' : 'old';
  expect(users.map((user) => user.authToken?.token)).toEqual([token, token]);
  expect(state().authenticationOauth?.token).toBe(token);
  expect(state().authentication).toMatchObject({ firstname: 'Ann', authToken: { token } });
});

test('a renewal that ends after the sign-out does not sign in again', async () => {
  // The function runs when the request reaches the platform, which places the sign-out between
  // sending and storing. `signOut` is declared below, but is initialized by then.
  const app = signIn({ 'POST /profiles/refresh': () => (signOut(), renewed) }, 0);
  const signOut = () => {
    app.put('AUTHENTICATE', null);
    app.put('AUTHENTICATE_OAUTH', null);
    TestBed.inject(ResponseCache).clear();
  };
  await expect(app.idp.refreshAuthentication()).rejects.toThrow();
  expect(app.state()).toMatchObject({ authentication: null, authenticationOauth: null });
});

describe('another tab', () => {
  const store = (appState: object) => localStorage.setItem(PERSISTED_STATE_KEY, JSON.stringify({ appState }));
  const hers = { userguid: 'm-1', authToken: renewed };
  const newer = { authentication: hers, authenticationOauth: renewed };
  const refused = { 'POST /profiles/refresh': 401 };

  test.each([
    ['is due here', 0, false],
    ['was refused', 100, true],
  ])('has renewed the token that %s, so that token is used', async (_, seconds, force) => {
    const { platform, state, idp } = signIn(refused, seconds);
    // Written after `signIn`, so this tab still holds the old token. `refreshAuthentication` loads
    // the stored session first, finds `new` instead of `old`, and has no reason left for a
    // request.
    store(newer);
    expect((await idp.refreshAuthentication(force)).authToken?.token).toBe('new');
    expect(state().authenticationOauth?.token).toBe('new');
    expect(platform.sent).toEqual([]);
  });

  test('renewed first, so the refusal in this tab is ignored', async () => {
    // The other tab's token appears only during the request. After the 401, `renew` loads the
    // stored session again, sees a different token and uses it.
    const { idp } = signIn({ 'POST /profiles/refresh': () => (store(newer), 401) }, 0);
    expect((await idp.refreshAuthentication()).authToken?.token).toBe('new');
  });

  test('signed out during the renewal, so the member stays signed out', async () => {
    const signedOut = { authentication: null, authenticationOauth: null };
    // The platform does renew the token here, but the stored session is gone by then, so the
    // answer must not be stored.
    const { state, idp } = signIn({ 'POST /profiles/refresh': () => (store(signedOut), renewed) }, 0);
    await expect(idp.refreshAuthentication()).rejects.toThrow();
    expect(state()).toMatchObject(signedOut);
    expect(localStorage.getItem(PERSISTED_STATE_KEY)).not.toContain('"token"');
  });
});

test.each([
  ['the old token', 100, ['Bearer old']],
  ['a new token if the old one has expired', -100, ['Bearer rf0', 'Bearer new']],
])('ends the session on the platform with %s, after the app has deleted the member', async (_, seconds, tokens) => {
  const { platform, put, state, idp } = signIn({ 'POST /profiles/refresh': renewed }, seconds);
  // Taken before `SESSION_ENDED` deletes the member from the state, because `logout` needs the
  // token.
  const { authentication } = state();
  put('SESSION_ENDED', undefined);
  await idp.logout(authentication);
  // Reduces each request to its scheme and token. With an expired token, the first request carries
  // the refresh token `rf0` and the second ends the session with `new`.
  expect(platform.sent.map(({ marks }) => /Authorization=(\S+ \S+)/.exec(marks)?.[1])).toEqual(tokens);
});

test('without a refresh token, renews nothing, because the request would get the next member’s token', async () => {
  const { platform, idp } = signIn({ 'POST /profiles/refresh': renewed }, 100);
  // The expiry of 1 is long past, so a renewal is due, but this member has no refresh token. The
  // state holds another member's session at the same time.
  const leaving = new User({ authToken: new AuthToken({ token: 'ann', expiresAt: 1 }) });
  await idp.renewToken(leaving);
  expect([platform.sent, leaving.authToken?.token]).toEqual([[], 'ann']);
});

test('a failed renewal rejects with the reason, and keeps the session', async () => {
  const { state, idp } = signIn({ 'POST /profiles/refresh': 503 }, 0);
  await expect(idp.refreshAuthentication()).rejects.toMatchObject({ status: 503 });
  // After the 503 the stored token is still the same, so `renew` passes the failure on and leaves
  // the session for a later attempt.
  expect(state().authenticationOauth?.token).toBe('old');
});
