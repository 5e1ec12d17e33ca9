import { TestBed } from '@angular/core/testing';
import { firstValueFrom, ReplaySubject } from 'rxjs';
import { SessionEnd } from '../api/session-end.service';
import { CognitoUser, Login } from '../models/credential.model';
import { User } from '../models/user.model';
import { GorvelLoyaltyProvider } from '../providers/loyalty-provider';
import { AppStateActions } from './app-state-actions.service';
import { Answers, basketAt, facadeWith, member, offline, refusal } from './facade-fixture';

/** Creates a facade with a signed-in member. */
function asMember(answers: Answers = {}) {
  const facade = facadeWith(answers);
  facade.dispatch('AUTHENTICATE', member());
  facade.dispatch('AUTHENTICATE_OAUTH', { token: 'tk-1' });
  return facade;
}

describe('signing in', () => {
  test('works even if the loyalty profile cannot be loaded', async () => {
    const { actions, now } = facadeWith({ login: member(), getLoyaltyProfile: offline() });
    await actions.authenticate(new Login({ login: 'ann@example.com', password: 'secret' }));
    expect(now()).toMatchObject({
      authentication: { email: 'ann@example.com' },
      authenticationOauth: { token: 'tk-1' },
    });
  });

  test('does nothing if the guest leaves before the response', async () => {
    const late = new ReplaySubject<unknown>(1);
    const { actions, now, sent } = facadeWith({ login: () => firstValueFrom(late) });
    const signingIn = actions.authenticate(new Login({}));
    await vi.waitFor(() => expect(sent).toContain('login'));
    void actions.userLoggedOut();
    late.next(member());
    expect(await signingIn).toBeUndefined();
    expect(now()).toMatchObject({ authentication: null, authenticationOauth: null });
  });

  test('fails with the platform’s message after a wrong password', async () => {
    const { actions, now } = facadeWith({ login: refusal(1, 'Wrong.') });
    await expect(actions.authenticate(new Login({}))).rejects.toMatchObject({ message: 'Wrong.' });
    expect(now().authentication).toBeUndefined();
  });

  test.each([
    ['the same member keeps all data', 'ann@example.com', true],
    ['another member gets none of the data', 'ben@example.com', false],
  ])('during another session: %s', async (_, email, isKept) => {
    const { actions, now, dispatch } = asMember({ login: member({ email }), getBasket: basketAt(101) });
    dispatch('SET_BASKET', basketAt(101));
    dispatch('USER_BILLING_ACCOUNTS', [{ owner: 'Ann' }]);
    dispatch('SET_LAST_SESSION_ORDER', { owner: 'Ann' });
    await actions.authenticate(new Login({}));
    expect(now()).toMatchObject({ authentication: { email }, authenticationOauth: { token: 'tk-1' } });
    const { basket, billingAccounts, lastSessionOrder } = now();
    expect([!!basket, !!billingAccounts?.length, !!lastSessionOrder]).toEqual([isKept, isKept, isKept]);
  });

  test('an account created from an order gets its token', async () => {
    const { actions, now } = facadeWith({ createUserFromOrder: member() });
    await actions.createUserFromOrder({} as never, 'secret');
    expect(now()).toMatchObject({
      authentication: { email: 'ann@example.com' },
      authenticationOauth: { token: 'tk-1' },
    });
  });
});

describe.each([
  ['renewed', (actions: AppStateActions) => actions.refreshAuthentication()],
  ['exchanged', (actions: AppStateActions) => actions.tokenSwap([{ provider: 'olo', token: 'old' }])],
])('a session that cannot be %s', (_, renew) => {
  test.each([
    ['400', refusal(1, '', 400), false],
    ['401', refusal(1, '', 401), false],
    ['403', refusal(1, '', 403), false],
    ['500', refusal(860, '', 500), true],
    ['no network', offline(), true],
  ])('%s', async (_, failure, staysSignedIn) => {
    const { actions, now } = asMember({ refreshAuthentication: failure, gorvelRequest: failure });
    await renew(actions);
    expect(!!now().authentication).toBe(staysSignedIn);
  });
});

test('an updated profile keeps the token of the session, and is reported without a token', async () => {
  const changed = new User({ email: 'ann@lee.example', authToken: { token: 'older', expiresAt: 1 } });
  const { actions, now } = asMember({ updateUser: changed });
  await actions.updateUser({ email: 'ann@lee.example' });
  expect(now().authentication).toMatchObject({ email: 'ann@lee.example', authToken: { token: 'tk-1' } });
  const { accountUpdated } = actions.getStore().selectSignal((root) => root.eventState)();
  expect(accountUpdated?.profile).toMatchObject({ email: 'ann@lee.example' });
  expect(accountUpdated?.profile).not.toHaveProperty('authToken');
});

describe('other brands', () => {
  const older = { supportsAPIv5: false };

  test('a sign-in loads the points for a profile of the loyalty program’s own class', async () => {
    const loyalty = { checkProfileInstance: (profile: unknown) => profile instanceof CognitoUser, getLoyaltyProfile };
    function getLoyaltyProfile(profile: unknown) {
      return Promise.resolve({ balance: profile instanceof CognitoUser ? 120 : 0 });
    }
    TestBed.overrideProvider(GorvelLoyaltyProvider, { useValue: loyalty });
    const idpProfile = new CognitoUser({ zipcode: '45402' });
    const { actions, now } = facadeWith({ login: { authtoken: 'at', idpProfile }, getUser: member() }, older);
    await actions.authenticate(new Login({}));
    expect(now().authentication).toMatchObject({ loyaltyProfile: { balance: 120 }, idpProfile: { zipcode: '45402' } });
  });

  test.each([
    ['stores the token of the platform', member(), 'tk-1'],
    ['stores nothing if it fails', offline(), undefined],
  ])('a sign-in with the token of another site %s', async (_, answer, token) => {
    const getUser = async (user: User) => new User({ email: user.email });
    const { actions, now } = facadeWith({ getOrCreateFromSocial: answer, getUser }, { ssoProvider: 'AZURE' });
    await actions.authenticateWithSocial({ access_token: 'of the site' }).catch(() => undefined);
    expect([!!now().authentication, now().authenticationOauth?.token]).toEqual([!!token, token]);
  });

  test('before version 5, the sign-out is sent while the state still has the token', async () => {
    const tokens: unknown[] = [];
    const facade = facadeWith({ logout: () => tokens.push(facade.now().authenticationOauth?.token) }, older);
    facade.dispatch('AUTHENTICATE', member());
    facade.dispatch('AUTHENTICATE_OAUTH', { token: 'tk-1' });
    const left = facade.actions.userLoggedOut();
    expect([tokens, facade.now().authenticationOauth]).toEqual([['tk-1'], null]);
    await left;
  });

  test('a Cognito session that needs no renewal keeps its refresh token', async () => {
    const settings = { ...older, ssoProvider: 'COGNITO' };
    const facade = facadeWith({ refreshAuthentication: () => facade.now().authentication }, settings);
    facade.dispatch('AUTHENTICATE', member({ authtoken: 'at', access_token: 'at' }));
    facade.dispatch('AUTHENTICATE_OAUTH', { token: 'at', refresh_token: 'rt' });
    await facade.actions.refreshAuthentication();
    expect(facade.now().authenticationOauth).toMatchObject({ token: 'at', refresh_token: 'rt' });
  });
});

test('the contact options include the member’s opt-in', async () => {
  const { actions, now, dispatch } = facadeWith();
  dispatch('AUTHENTICATE', member({ emailOptIn: true }));
  await actions.getContactOptions();
  expect(now().contactOptions?.emailreceipts).toBe(true);
});

describe('signing out', () => {
  test('removes all data except the remembered address', async () => {
    const late = new ReplaySubject<unknown>(1);
    const { actions, now, dispatch } = asMember({
      getUser: () => firstValueFrom(late),
      favoriteOrders: () => firstValueFrom(late).then(() => [{ name: 'Ann' }]),
    });
    const lists = ['USER_ADDRESSES', 'USER_BILLING_ACCOUNTS', 'FAVORITE_ORDERS', 'SAVED_PRODUCTS', 'RECENT'] as const;
    for (const type of [...lists, 'USER_FAVORITE_LOCATIONS', 'LIST_REWARDS', 'CURBSIDE_ARRIVAL_ORDERS'] as const) {
      dispatch(type, [{ owner: 'Ann' }]);
    }
    const records = [
      'USER_CONTACT_DETAILS',
      'PUNCHH_USER',
      'SET_LAST_SESSION_ORDER',
      'ACCOUNT_CREATED',
      'START_ORDER',
    ] as const;
    for (const type of records) dispatch(type, { owner: 'Ann' });
    actions.setRiddleInTheDark('riddle');

    const underWay = [actions.refreshGorvelUser(), actions.getFavoriteOrders()];
    const left = actions.userLoggedOut();
    // An order that was under way is stored only now.
    dispatch('SET_LAST_SESSION_ORDER', { owner: 'Ann' });
    await left;
    late.next(member());
    await Promise.all(underWay);

    expect(JSON.stringify(actions.getStore().selectSignal((root) => root)())).not.toMatch(/"ann"|ann@|tk-1/i);
    expect(JSON.stringify(localStorage)).not.toMatch(/"ann"|ann@|tk-1/i);
    expect(now()).toMatchObject({ riddleInTheDark: 'riddle', logout: true });
  });

  test('does not wait for the platform, and never stores a token without its member', async () => {
    const { actions, now, sent } = asMember({ logout: () => new Promise(() => undefined) });
    const write = vi.spyOn(Storage.prototype, 'setItem');
    const left = actions.userLoggedOut();
    expect(now()).toMatchObject({ authentication: null, authenticationOauth: null });
    await left;
    await vi.waitFor(() => expect(sent).toContain('logout'));
    // Another tab may read each of these states, and save it again.
    const kept = write.mock.calls.map(([, text]) => JSON.parse(text).appState);
    expect(kept.filter((state) => !state.authentication !== !state.authenticationOauth)).toEqual([]);
    expect(kept.at(-1)).toMatchObject({ authentication: null });
  });

  test.each([
    ['is replaced with a guest’s basket', basketAt(101, { id: 'b2' }), 'b2'],
    ['is removed if no basket can be created for a guest', offline(), undefined],
  ])('the basket %s', async (_, answer, id) => {
    const { actions, now, dispatch } = asMember({ createBasket: answer, deliveryMode: answer });
    dispatch('SET_BASKET', basketAt(101));
    await actions.clearAuthentication();
    expect(now().basket?.id).toBe(id);
  });

  test('if several requests report the end of the session, shows an alert and creates one basket', async () => {
    const guests = basketAt(101, { id: 'b2' });
    const { now, sent, dispatch } = asMember({ createBasket: guests, deliveryMode: guests });
    dispatch('SET_BASKET', basketAt(101));
    const session = TestBed.inject(SessionEnd);
    session.report();
    session.report();
    await vi.waitFor(() => expect(now().basket?.id).toBe('b2'));
    expect(now().authentication).toBeNull();
    expect(sent.filter((request) => request === 'createBasket')).toHaveLength(1);
    expect(now().alertContent?.description).toEqual(['Your session has ended. Please sign in again.']);
  });
});
