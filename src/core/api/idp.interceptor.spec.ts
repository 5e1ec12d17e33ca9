/*
 * Checks when `IdpInterceptor` sends, renews and gives up a token, against a simulated server and
 * a simulated state. Each test starts with a stored token that is valid for 600 seconds, and
 * changes the session by changing `appState`. Most tests then call `ask`, which answers the
 * attempts one after the other and collects the tokens they carried. The two mocks count the
 * renewals and the sign-outs.
 */
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { State } from '@ngrx/store';
import { firstValueFrom } from 'rxjs';
import { AuthToken, OAuthToken, fetchTokenCipher } from '../models/auth-token.model';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { isHandled } from '../util/handled-failure';
import { httpThrough } from './http-fixture';
import { IdpInterceptor } from './idp.interceptor';
import { SessionEnd } from './session-end.service';

const API = 'https://platform.example/api';
const faves = `${API}/olo/users/faves`;
const refreshAuthentication = vi.fn();
const signOut = vi.fn();
/**
 * Tests must change this object in place. The interceptor's state holds a reference to it, so an
 * object assigned during a test would go unnoticed.
 */
let appState: { authenticationOauth?: OAuthToken; authentication?: { userguid: string } };
let server: HttpTestingController;

beforeAll(fetchTokenCipher);
beforeEach(() => {
  // Only the date is simulated, and it stands still, so a token with 61 seconds left keeps them
  // during the test. `setTimeout` must stay real, because `turn` waits for it.
  vi.useFakeTimers({ toFake: ['Date'] });
  Object.assign(CoreEnvironment, { apiBaseUrl: API, supportsAPIv5: true });
  appState = { authenticationOauth: token('stored', 600) };
  // Returns a new token but doesn't store it, so the state still contains "stored" after a
  // renewal.
  refreshAuthentication.mockReset().mockResolvedValue({ authToken: new AuthToken({ token: 'fresh' }) });
  signOut.mockReset();
  server = httpThrough(
    IdpInterceptor,
    { provide: State, useValue: { value: { appState } } },
    { provide: GorvelSSOProvider, useValue: { refreshAuthentication } },
  );
  TestBed.inject(SessionEnd).ended.subscribe(signOut);
});

/**
 * Negative `seconds` give a token that has already expired.
 */
function token(text: string, seconds: number): OAuthToken {
  return new OAuthToken({ token: text, expiresAt: Date.now() + seconds * 1000, refreshToken: 'renewing' });
}

const refusal = (status: number) => new HttpErrorResponse({ status });
/**
 * Lets pending promises settle. Renewals are asynchronous, so the next attempt reaches the server
 * only after such a pause.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve));

/** Sends a request and responds with these statuses, one for each attempt. Returns the sent tokens and the result. */
async function ask(url: string, ...statuses: number[]) {
  // Turns a failure into a value, so that a test can inspect it and the promise never rejects
  // unhandled.
  const answer = firstValueFrom(TestBed.inject(HttpClient).get(url)).catch((error: unknown) => error);
  const tokens: (string | null)[] = [];
  for (const status of statuses) {
    await turn();
    // The interceptor removes "/null" from the path, so the server sees the shorter address.
    // `expectOne` fails unless exactly one such request is open.
    const call = server.expectOne(url.replace('/null', ''));
    tokens.push(call.request.headers.get('Authorization'));
    call.flush({}, { status, statusText: 'Answer' });
  }
  const result = await answer;
  // Fails if there was another attempt beyond the given statuses.
  server.verify();
  // 200 means only that there was no `HttpErrorResponse`. Any other error counts as 200 too, and
  // shows only in `result`.
  return { tokens, status: result instanceof HttpErrorResponse ? result.status : 200, result };
}

test.each([
  ['61 seconds left', 61, 'Bearer stored', 0],
  ['59 seconds left', 59, 'Bearer fresh', 1],
])('renews a token in its last minute: %s', async (_, seconds, sent, renewals) => {
  Object.assign(appState, { authenticationOauth: token('stored', seconds) });
  const { tokens } = await ask(`${API}/olo/users/null/faves`, 200);
  expect(tokens).toEqual([sent]);
  expect(refreshAuthentication).toHaveBeenCalledTimes(renewals);
});

test('sends the token only to the platform, and the refresh token only to renew it', async () => {
  // The platform's address is only in the query here, so the token must depend on how the address
  // starts, not on what it contains.
  expect((await ask(`https://elsewhere.example/?from=${API}`, 200)).tokens).toEqual([null]);
  expect((await ask(`${API}/profiles/token-exchange`, 200)).tokens).toEqual([null]);
  expect((await ask(`${API}/profiles/refresh`, 401)).tokens).toEqual(['Bearer renewing']);
  expect(refreshAuthentication).not.toHaveBeenCalled();
  // The caller handles this refusal, because another tab may have a newer token.
  expect(signOut).not.toHaveBeenCalled();
});

test('a session of another site sends no token before it has one, and doesn’t end after a refusal', async () => {
  // The session exists but has no `token`, so the request passes unchanged and its refusal goes
  // straight to the caller.
  appState.authenticationOauth = new OAuthToken({ access_token: 'of the site' });
  expect(await ask(faves, 401)).toMatchObject({ tokens: [null], status: 401 });
  expect(signOut).not.toHaveBeenCalled();
});

test('renews a refused token and retries once; a second refusal signs the member out', async () => {
  appState.authentication = { userguid: 'ann' };
  // Clears the state as a sign-out does. The first request must not get this far.
  signOut.mockImplementation(() => Object.assign(appState, { authentication: null, authenticationOauth: null }));
  expect(await ask(faves, 401, 200)).toMatchObject({ tokens: ['Bearer stored', 'Bearer fresh'], status: 200 });
  expect(refreshAuthentication).toHaveBeenCalledExactlyOnceWith(true);
  expect(signOut).not.toHaveBeenCalled();

  // The renewed token was never stored, so this request starts with "stored" again, is renewed,
  // and is refused a second time.
  const refused = await ask(faves, 401, 401);
  expect(refused.status).toBe(401);
  expect(signOut).toHaveBeenCalledOnce();
});

test('one renewal serves all requests, also after a late refusal or with a wrong device clock', async () => {
  const renewal = async () => {
    // Stores a new token that already seems expired, as on a device whose clock is ahead. The
    // interceptor must remember it, otherwise each request would renew it again.
    appState.authenticationOauth = token('renewed', -600);
    return { authToken: appState.authenticationOauth };
  };
  refreshAuthentication.mockImplementation(renewal);
  // Sent with the old token, but answered only after the other request has renewed it.
  const late = firstValueFrom(TestBed.inject(HttpClient).get(`${API}/late`));
  const refused = server.expectOne(`${API}/late`);
  expect((await ask(faves, 401, 200)).tokens).toEqual(['Bearer stored', 'Bearer renewed']);

  refused.flush({}, { status: 401, statusText: 'Refused' });
  // No pause is needed: the state already has a token other than the refused one, so the retry is
  // sent at once without a renewal.
  const again = server.expectOne(`${API}/late`);
  expect(again.request.headers.get('Authorization')).toBe('Bearer renewed');
  again.flush({});
  await late;
  expect((await ask(faves, 200)).tokens).toEqual(['Bearer renewed']);
  expect(refreshAuthentication).toHaveBeenCalledOnce();
});

test.each([
  ['another member', { userguid: 'bo' }, 'his'],
  ['a member who is just signing in', undefined, 'his'],
  ['a guest', undefined, undefined],
])('never retries a member’s request as %s, and marks its failure', async (_, authentication, next) => {
  appState.authentication = { userguid: 'ann' };
  const answer = firstValueFrom(TestBed.inject(HttpClient).put(`${API}/profiles`, {})).catch((error: unknown) => error);
  const hers = server.expectOne(`${API}/profiles`);
  // The session changes while the request is under way. Its refusal then belongs to someone who is
  // no longer signed in, even if the state has a usable token.
  Object.assign(appState, { authentication, authenticationOauth: next && token(next, 600) });
  hers.flush({}, { status: 401, statusText: 'Refused' });
  const refused = (await answer) as HttpErrorResponse;
  expect(refused.status).toBe(401);
  // Callers may get only the body.
  expect([refused, refused.error].map(isHandled)).toEqual([true, true]);
  server.verify();
  expect(refreshAuthentication).not.toHaveBeenCalled();
  expect(signOut).not.toHaveBeenCalled();
});

// A due token is renewed before the request is sent, so there is nothing to answer. A refused one
// is renewed after the first attempt, so there is one answer.
test.each([
  ['due', 0, []],
  ['refused', 600, [401]],
])(
  'doesn’t retry a request if the member changes while a token that was %s is renewed',
  async (_, seconds, answers) => {
    Object.assign(appState, { authentication: { userguid: 'ann' }, authenticationOauth: token('hers', seconds) });
    refreshAuthentication.mockImplementation(async () => {
      Object.assign(appState, { authentication: { userguid: 'bo' }, authenticationOauth: token('his', 600) });
      return { authToken: appState.authenticationOauth };
    });
    // Expects one token for each answer: none for "due", and "Bearer hers" once for "refused". A
    // retry with the new member's token would make `ask` fail.
    expect((await ask(faves, ...answers)).tokens).toEqual(answers.map(() => 'Bearer hers'));
    expect(refreshAuthentication).toHaveBeenCalledOnce();
    expect(signOut).not.toHaveBeenCalled();
  },
);

test('a refusal after the sign-out has no effect', async () => {
  refreshAuthentication.mockImplementation(async () => {
    // No member is set here, so the interceptor can't notice a change of member. Only the missing
    // token tells it that the sign-out has already happened.
    delete appState.authenticationOauth;
    throw refusal(401);
  });
  expect((await ask(faves, 401)).status).toBe(401);
  expect(signOut).not.toHaveBeenCalled();
});

// 400, 401 and 403 mean that the platform refused the renewal. 0 stands for a lost connection and
// 503 for an unavailable server, which say nothing about the token.
test.each([
  [400, 1],
  [401, 1],
  [403, 1],
  [0, 0],
  [503, 0],
])('a renewal that fails with status %s signs out %s times', async (status, signOuts) => {
  refreshAuthentication.mockRejectedValue(refusal(status));
  // The caller gets the refusal of its own request, not the failure of the renewal, even if that
  // was 503.
  expect((await ask(faves, 401)).status).toBe(401);
  expect(signOut).toHaveBeenCalledTimes(signOuts);

  signOut.mockClear();
  // Now the token is due, so the renewal fails before the request is sent.
  Object.assign(appState, { authenticationOauth: token('old', 0) });
  // After a refusal, the request is sent as a guest. After another failure, the member stays signed in.
  const due = await (signOuts ? ask(faves, 200) : ask(faves));
  // Without a sign-out, nothing is sent, so here the caller does get the renewal's own failure.
  expect(due).toMatchObject(signOuts ? { tokens: [null] } : { result: refusal(status) });
  expect(signOut).toHaveBeenCalledTimes(signOuts);
});
