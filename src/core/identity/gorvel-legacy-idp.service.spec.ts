/*
 * Checks which requests the older client sends, and in which order, for different credentials and
 * settings. `start` writes the settings into the shared `CoreEnvironment`, sets up a fake platform
 * and returns it with the client. The tests then read `platform.lines` for the addresses and
 * `platform.sent` for the bodies.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { FakePlatform } from '../api/platform-fixture';
import { PunchhLogin, SessionMLogin, ThanxLogin } from '../models/credential.model';
import { SessionMErrors } from '../models/sessionm-legacy.model';
import { SessionMUser } from '../models/sessionm.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import { rootReducers } from '../state/root.reducers';
import { GorvelLegacyIDPService } from './gorvel-legacy-idp.service';

const SESSION = { access_token: { token: 'at', refresh_token: 'rt' }, user: { phone: '937' } };

function start(settings: Settings, answers: ConstructorParameters<typeof FakePlatform>[0] = {}) {
  // `settings` is spread last, so a test can override each default above it.
  Object.assign(CoreEnvironment, {
    apiBaseUrl: FakePlatform.BASE,
    apiClientId: 'brand',
    oauthProvider: 'brand',
    sessionmApiKey: 'k',
    supportsAPIv5: false,
    ...settings,
  });
  // The `authtoken` in this default answer is what leads to `GET /users/tok` afterwards. A test
  // can replace the answer, because its own ones are spread last.
  const platform = new FakePlatform({ 'POST /users/getorcreate': { authtoken: 'tok' }, ...answers });
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore(rootReducers)] });
  return { platform, idp: TestBed.inject(GorvelLegacyIDPService) };
}

test('credentials are sent to the service that they belong to', async () => {
  const { platform, idp } = start(
    { thanxRedirectUri: 'https://app/cb' },
    { 'POST /punchhv2/login': SESSION, 'POST /users/authenticate': { user: { firstname: 'Ann' } } },
  );
  await idp.authenticate(new ThanxLogin({ code: 'c' }));
  // This sign-in takes three requests: the login returns the token `at`, `getorcreate` exchanges
  // it for `tok`, and the member is loaded with that.
  const member = await idp.authenticate(new PunchhLogin({ email: 'a@b.c', password: 'p' }), 'human');
  expect(member).toMatchObject({ access_token: 'at', refresh_token: 'rt' });
  // A plain object belongs to none of the credential classes, so it goes to the ordering platform.
  expect(await idp.authenticate({ login: 'ann' })).toMatchObject({ firstname: 'Ann' });
  expect(platform.lines).toEqual([
    'GET /thanx/authorization?redirect_uri=https://app/cb&code=c',
    'POST /punchhv2/login?challenge_response=human',
    'POST /users/getorcreate',
    'GET /users/tok',
    'POST /users/authenticate',
  ]);
  expect(platform.sent[2].body).toMatchObject({ provider: 'brand', providertoken: 'at', contactnumber: '937' });
});

test('no password is sent in a URL, so that a sign-in is refused', async () => {
  const { platform, idp } = start({});
  const login = new SessionMLogin({ email: 'a@b.c', password: 'p' });
  await expect(idp.authenticate(login)).rejects.toHaveProperty('error');
  // The rejection alone would not be enough: the password must not have left the app in any
  // request.
  expect(platform.sent).toEqual([]);
});

test('a new password is sent with the text that the first response returns', async () => {
  const perform = 'POST /sessionm/proxy/api/v1/apps/k/perform';
  // Both requests go to the same address and get this answer. The `v` of the first one has to come
  // back as the `token` of the second.
  const { platform, idp } = start({}, { [perform]: { user: { verification_string: 'v' } } });
  await idp.updatePasswordInSessionM(new SessionMUser({ email: 'a@b.c' }), { currentpassword: 'p', newpassword: 'q' });
  expect(platform.sent.map(({ body }) => body)).toEqual([
    { sendPasswordResetEmail: { send_email: false } },
    { updatePassword: { token: 'v', password: 'q' } },
  ]);
});

test('a member without an external id is synchronised once, and always returned', async () => {
  const user = { email: 'a@b.c' };
  // The answer is the same for both loads, so the member still has no external id after the
  // synchronization. That must lead neither to another attempt nor to a failure.
  const { platform, idp } = start({ sessionmSfSync: true }, { 'GET /sessionm': { user } });
  expect(await idp.getSessionMUser()).toMatchObject(user);
  expect(platform.lines.map((line) => line.split('?')[0])).toEqual([
    'GET /sessionm/proxy/api/v1/apps/k/me',
    'POST /wimbles/sf_sync',
    'GET /sessionm/proxy/api/v1/apps/k/me',
  ]);
});

test('a refusal with a success status is still a refusal', async () => {
  const { idp } = start(
    { ssoProvider: 'SESSIONM' },
    { 'POST /brand/register': { status: 'error', errors: { email: 'taken' } } },
  );
  await expect(idp.createUser({})).rejects.toEqual(new SessionMErrors({ email: 'taken' }));
});

test.each([
  [{ ssoProvider: 'SESSIONM' }, 'POST /sessionm/passwordreset'],
  [{ ssoProvider: 'SESSIONM', sessionmUseOauth: true }, 'POST /users/forgotpassword'],
  [{ ssoProvider: 'PUNCHH' }, 'POST /punchhv2/password'],
  [{ ssoProvider: 'COGNITO' }, 'POST /cognito/forgotPassword'],
])('a forgotten password is reported to its service: %o', async (settings, line) => {
  // The explicit `false` sends the first row to SessionM's own address. The second row overrides
  // it and ends at the ordering platform.
  const { platform, idp } = start({ sessionmUseOauth: false, ...settings });
  await idp.forgotPassword('a@b.c');
  expect(platform.lines).toEqual([line]);
});
