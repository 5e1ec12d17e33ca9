/*
 * Checks what the loader does with a stored session at launch, on return from the background and
 * when another tab writes to `localStorage`. Tests with `setUp` run it on the real reducers with
 * `AppStateActions` replaced by mocks, so they fill the store with `dispatch`, call `load` and
 * count the requests. Tests about the change or loss of a member use `facadeWith` instead, and
 * look at the state that is left.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { Subject } from 'rxjs';
import { ResponseCache } from '../api/response-cache.service';
import { SessionEnd } from '../api/session-end.service';
import { OAuthToken } from '../models/auth-token.model';
import { Basket } from '../models/basket.model';
import { User } from '../models/user.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { rootReducers } from '../state/root.reducers';
import { PERSISTED_STATE_KEY } from '../state/kept-state';
import { storeConfig } from '../state/store-config';
import { AppStateActions } from './app-state-actions.service';
import { facadeWith, member } from './facade-fixture';
import { StoreLoaderService } from './store-loader.service';

function setUp({ isNative = false } = {}) {
  Object.assign(CoreEnvironment, { supportsAPIv5: true, kount: false, isMobileApp: isNative });
  // Both refreshes fail unless a test replaces them, so a `load` that resolves also shows that it
  // copes without network. `tokenSwap` reports success but stores no token.
  const actions = {
    tokenSwap: vi.fn(async () => true),
    refreshGorvelUser: vi.fn(async () => Promise.reject(new Error('offline'))),
    refreshBasket: vi.fn(async () => Promise.reject(new Error('offline'))),
    setKountSessionId: vi.fn(),
  };
  const lifecycle = { isNative, pause: new Subject<void>(), resume: new Subject<void>() };
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootReducers, storeConfig),
      { provide: AppStateActions, useValue: actions },
      { provide: AppLifecycle, useValue: lifecycle },
    ],
  });
  const store = TestBed.inject(Store);
  const ended = vi.fn();
  TestBed.inject(SessionEnd).ended.subscribe(ended);
  return {
    ended,
    actions,
    lifecycle,
    loader: TestBed.inject(StoreLoaderService),
    state: TestBed.inject(AppStateSelectors).now,
    dispatch: (type: string, payload: unknown) => store.dispatch({ type, payload }),
  };
}

describe('sessions of the older sign-in', () => {
  function signInAsBefore(dispatch: (type: string, payload: unknown) => void) {
    dispatch(Type.AUTHENTICATE, new User({ authtoken: 'olo-1', expires_at: 9 }));
    dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken({ access_token: 'at', refresh_token: 'rt', expires_at: 8 }));
  }

  test('are exchanged once, and again at the next launch if that failed', async () => {
    const { actions, loader, dispatch, ended } = setUp();
    signInAsBefore(dispatch);

    // Here `tokenSwap` returns true while the store keeps the old tokens. The flag stays unset, so
    // what counts is the stored token, not the returned value.
    await loader.load();
    expect(localStorage.getItem('has_migrated_to_v5')).toBeNull();

    actions.tokenSwap.mockImplementation(async () => {
      dispatch(Type.AUTHENTICATE, new User({ authtoken: 'olo-1', authToken: { token: 'new', expiresAt: 1 } }));
      dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken({ token: 'new', expiresAt: 1 }));
      return true;
    });
    // This load exchanges the tokens and sets the flag; the next one finds nothing to do. With the
    // failed attempt above, that makes two calls, not three.
    await loader.load();
    await loader.load();
    expect(localStorage.getItem('has_migrated_to_v5')).toBe('true');
    expect(actions.tokenSwap.mock.calls).toHaveLength(2);
    expect(actions.tokenSwap).toHaveBeenCalledWith([
      { provider: 'olo', token: 'olo-1', expiresAt: 9 },
      { provider: 'cognito', token: 'at', refreshToken: 'rt', expiresAt: 8 },
    ]);
    expect(ended).not.toHaveBeenCalled();
  });

  test('end if there is no platform token and nothing to exchange', async () => {
    const { loader, dispatch, ended } = setUp();
    dispatch(Type.AUTHENTICATE, new User({ userguid: 'm-1' }));
    // An access token without a refresh token can't be exchanged, and the user has no `authtoken`
    // either.
    dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken({ access_token: 'at' }));
    await loader.load();
    expect(ended).toHaveBeenCalledOnce();
  });

  test('a guest has nothing to exchange, and the app starts without network', async () => {
    const { actions, loader } = setUp();
    await loader.load();
    expect(actions.tokenSwap).not.toHaveBeenCalled();
    expect(actions.refreshBasket).toHaveBeenCalledOnce();
    expect(localStorage.getItem('has_migrated_to_v5')).toBe('true');
  });
});

test('the app starts before the bag is loaded, but pages with the bag wait up to three seconds', async () => {
  const { actions, loader } = setUp();
  actions.refreshBasket.mockReturnValue(new Promise(() => undefined));
  vi.useFakeTimers();
  // Would never end if `load` waited for the basket, whose promise stays pending. The clock is
  // faked before, so that the three seconds can be stepped through.
  await loader.load();
  const opened = vi.fn();
  void loader.waitUntilCurrent().then(opened);
  await vi.advanceTimersByTimeAsync(2999);
  expect(opened).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(opened).toHaveBeenCalledOnce();
});

test('the phone app reloads user and basket after more than five minutes in the background', async () => {
  const { actions, lifecycle, loader } = setUp({ isNative: true });
  await loader.load();
  vi.useFakeTimers();
  // `load` has made the first call. Exactly 300 seconds away adds none, 301 add the second. The
  // pause must come before the clock moves, because the time is measured between the two events.
  for (const [away, calls] of [
    [300, 1],
    [301, 2],
  ]) {
    lifecycle.pause.next();
    vi.advanceTimersByTime(away * 1000);
    lifecycle.resume.next();
    await vi.advanceTimersByTimeAsync(0);
    expect(actions.refreshGorvelUser).toHaveBeenCalledTimes(calls);
    expect(actions.refreshBasket).toHaveBeenCalledTimes(calls);
  }
});

describe('another tab', () => {
  const entry = (basket: object, tipIndex = 0) => JSON.stringify({ appState: { basket, tipIndex } });
  const old = { id: 'b1', vendorid: 101, subtotal: 5, total: 5.38 };

  async function inBackground() {
    vi.useFakeTimers();
    const context = setUp();
    context.dispatch(Type.SET_BASKET, new Basket({ ...old, products: [{ id: 1, quantity: 1 }] }));
    await context.loader.load();
    // Forgets the call made by `load`, so that the tests count just the requests after the return;
    // the mock still rejects.
    context.actions.refreshBasket.mockClear();
    const become = async (event: string) => {
      window.dispatchEvent(new Event(event));
      await vi.advanceTimersByTimeAsync(500);
    };
    // A browser sends `storage` events to other tabs, not to the one that wrote, so the test has
    // to dispatch the event itself.
    const write = (newValue: string, key = PERSISTED_STATE_KEY) => {
      localStorage.setItem(key, newValue);
      window.dispatchEvent(new StorageEvent('storage', { key, oldValue: entry(old), newValue }));
    };
    await become('blur');
    return { ...context, become, write };
  }

  // The last column counts basket requests: two `focus` events with a failing request each make 2.
  // The reward leaves `subtotal` and `total` as they were, so comparing prices would miss it. For
  // the tip, the missing `products` in the entry must not pass for a change.
  test.each([
    ['a new line', 'blur', { ...old, subtotal: 9, total: 9.68 }, 2],
    ['a reward, while this page seems to be active,', 'focus', { ...old, appliedrewards: [{ rewardid: 1 }] }, 2],
    ['another tip alone', 'blur', old, 0],
  ])(
    '%s is applied when the guest returns to this tab, but a changed basket only when it was loaded',
    async (_, event, basket, calls) => {
      const { actions, state, become, write } = await inBackground();
      // Other apps of the same origin share `localStorage`, so an entry under a foreign key must
      // change nothing.
      write('{}', 'other-app');
      await become(event);
      write(entry(basket, 2));
      expect(state().tipIndex).not.toBe(2);

      await become('focus');
      await become('focus');
      expect(state()).toMatchObject({ tipIndex: 2, basket: { subtotal: 5, products: [{ quantity: 1 }] } });
      // Each request fails here, so the next `focus` event repeats it.
      expect(actions.refreshBasket).toHaveBeenCalledTimes(calls);
    },
  );

  // The events are made by functions because `comesBack` is a constant defined further down:
  // calling it while the table is built would throw.
  test.each([
    ['signed out', null, () => new StorageEvent('storage', { key: PERSISTED_STATE_KEY })],
    ['signed in as another member', { userguid: 'm-2', emailaddress: 'bo@example.com' }, () => comesBack()],
  ])('has %s: this tab deletes the data of the previous member at once', async (_, authentication, event) => {
    const { dispatch, now } = facadeWith();
    dispatch(Type.AUTHENTICATE, member({ userguid: 'm-1' }));
    dispatch(Type.USER_ADDRESSES, [{ streetaddress: '1 Main St' }]);
    TestBed.inject(ResponseCache).set('recent', ['orders of the previous member']);
    vi.useFakeTimers();
    const loader = TestBed.inject(StoreLoaderService);
    loader.listenForStateChanges();
    loader.listenForStorageChanges();
    window.dispatchEvent(new Event('blur'));
    await vi.advanceTimersByTimeAsync(500);

    // Stored before the event, which carries no new value itself, so the loader has to read the
    // entry.
    localStorage.setItem(PERSISTED_STATE_KEY, JSON.stringify({ appState: { authentication } }));
    window.dispatchEvent(event());
    // No `await` since the event: the data must be gone synchronously. After a sign-out both sides
    // are `undefined`.
    expect(now().authentication?.userguid).toBe(authentication?.userguid);
    expect(now().addresses).toEqual([]);
    expect(TestBed.inject(ResponseCache).get('recent')).toBeUndefined();
  });
});

/** The event of a page that the browser shows again from its cache. */
const comesBack = () => Object.assign(new Event('pageshow'), { persisted: true });

test('a stored member without a token is signed out, and asked to sign in again', async () => {
  const { dispatch, now, alerts } = facadeWith();
  dispatch(Type.AUTHENTICATE, member());
  await TestBed.inject(StoreLoaderService).load();
  expect(now().authentication).toBeNull();
  // Fails, too, if there is no alert at all, since the first entry is then `undefined`.
  expect(String(alerts()[0].description)).toContain('Please sign in again');
});
