import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { FakePlatform } from '../api/platform-fixture';
import { OAuthToken } from '../models/auth-token.model';
import { CognitoLogin } from '../models/credential.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dispatcher } from '../state/dispatcher';
import { rootReducers } from '../state/root.reducers';
import { CognitoIDP } from './cognito-idp.service';

const NOW = Date.UTC(2026, 11, 22, 17) / 1000;

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'], now: NOW * 1000 }));
afterEach(() => vi.useRealTimers());

function start(session: object | null = null) {
  const settings = { ssoProvider: 'COGNITO', supportsAPIv5: false, cognitoRedirectUri: 'https://m.test' };
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, ...settings });
  const platform = new FakePlatform({
    'GET /cognito/authorization': {
      authtoken: 'olo-2',
      providertoken: 'access-2',
      cognito: { access_token: 'access-2', expires_in: 3600 },
    },
    'GET /users/olo-2': { authtoken: 'olo-2', firstname: 'Ann' },
    'POST /cognito/login': { code: 'c-1' },
    'GET /cognito/oauth2': { uri: 'https://google.test' },
  });
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore(rootReducers)] });
  const dispatch = TestBed.runInInjectionContext(dispatcher);
  if (session) {
    dispatch(Type.AUTHENTICATE, new User({ authtoken: 'olo-1' }));
    dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken(session));
  }
  return { platform, idp: TestBed.inject(CognitoIDP), now: TestBed.inject(AppStateSelectors).now };
}

test('a session is renewed in its last minutes, and keeps its refresh token', async () => {
  const { platform, idp, now } = start({ refresh_token: 'r-1', expires_at: NOW + 600 });
  expect(await idp.refreshAuthentication()).toBe(now().authentication);
  expect(platform.sent).toEqual([]);

  vi.setSystemTime((NOW + 360) * 1000);
  expect(await idp.refreshAuthentication()).toMatchObject({ authtoken: 'olo-2', firstname: 'Ann' });
  expect(platform.lines).toEqual([
    'GET /cognito/authorization?grant_type=refresh_token&refresh_token=r-1&redirect_uri=https://m.test',
    'GET /users/olo-2',
  ]);
  const session = { token: 'olo-2', access_token: 'access-2', refresh_token: 'r-1', expires_at: NOW + 360 + 3600 };
  expect(now().authenticationOauth).toMatchObject(session);
});

test('a sign-in exchanges a code for the member', async () => {
  const { platform, idp } = start();
  const member = await idp.login(new CognitoLogin({ email: 'ann@example.com', password: 'Demo1234!' }));
  expect(platform.lines[0]).toBe('POST /cognito/login?challenge_response=null');
  expect(member).toMatchObject({ authtoken: 'olo-2', cognito: { expires_at: NOW + 3600, created_at: NOW } });
  platform.answers['POST /cognito/login'] = { pendingMigration: true };
  await expect(idp.login(new CognitoLogin())).rejects.toEqual({ pendingMigration: true });
});

test('only known services have a sign-in page', async () => {
  const { platform, idp } = start();
  await expect(idp.federatedSignInWithCognito('Apple')).rejects.toMatchObject({ error: 'Invalid federated provider' });
  await expect(idp.createUser({})).rejects.toMatchObject({ error: 'create must be instanceof CognitoSignUp' });
  expect(platform.sent).toEqual([]);
  expect(await idp.connectWithGoogle('Google')).toEqual({ uri: 'https://google.test' });
});

test('booleans are sent as strings', async () => {
  const { platform, idp } = start();
  const profile = new LoyaltyContactProfile({ firstname: 'Ann', zip: '45402', marketingsms: true });
  const update = await idp.updateUser(profile);
  const no = 'false';
  expect(platform.sent[0].body).toMatchObject({ first_name: 'Ann', zipcode: '45402', marketingsms: 'true', optin: no });
  expect(update.idpProfile).toBeNull();
});
