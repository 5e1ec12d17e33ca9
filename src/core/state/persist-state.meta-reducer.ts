import { ActionReducer, INIT } from '@ngrx/store';
import { omit } from '../util/omit';
import { AppState, AppStateAction } from './app-state';
import { LocalAppState } from './local-app-state';
import { memberKey, sessionKey } from './member';
import { NO_SESSION } from './member-data';
import { mergeStored } from './merge-stored';
import { rehydrateAppState } from './rehydrate-app-state';
import { withoutCard } from './remembered-order';
import { RootState } from './root.reducers';

/** Where the kept part of the store lies in local storage. */
export const PERSISTED_STATE_KEY = 'gorvel-state';

/** An action whose type holds this word takes in what another tab has stored. */
export const STORAGE_UPDATED = 'STORAGE_UPDATED';

const APP_FIELDS: (keyof AppState)[] = [
  'authentication',
  'basket',
  'lastSessionOrder',
  'redirect',
  'tipIndex',
  'userTip',
  'defaultTip',
  'authenticationOauth',
  'confirmationPageViewed',
  'mobileAppSettings',
  'selectedLocation',
  'curbsideArrivalOrders',
  'cognitoUser',
  'riddleInTheDark',
];
const SESSION_FIELDS = Object.keys(NO_SESSION) as (keyof AppState)[];
const LOCAL_FIELDS: (keyof LocalAppState)[] = [
  'qualifyingLoyaltyZipCodes',
  'signingUpWithSSO',
  'federatedProvider',
  'signingInWithSSO',
];

type RootReducer = ActionReducer<RootState, AppStateAction>;

/** Carries a part of the store across launches and tabs: takes it in at the start and when asked, else writes it. */
export function persistStateMetaReducer(reducer: RootReducer): RootReducer {
  return (state, action) => {
    const next = reducer(state, action);
    const isAsked = action.type === INIT || action.type.includes(STORAGE_UPDATED);
    const merged = isAsked && mergeEntry(next);
    if (merged) return merged;
    const root = rehydrateAppState(next);
    writeEntry(root, { isNewSession: !state || sessionKey(state.appState) !== sessionKey(root.appState) });
    return root;
  };
}

/** What another tab has stored, if it knows of another session than this one: a sign-in, a sign-out or a renewed token. */
export function otherSession(own: AppState): Partial<AppState> | undefined {
  try {
    const text = localStorage.getItem(PERSISTED_STATE_KEY);
    const stored = text ? parsePersistedState(text).appState : undefined;
    // An entry in which nobody has ever signed in or out tells nothing.
    const isOther = stored?.authentication !== undefined && sessionKey(stored) !== sessionKey(own);
    return isOther ? stored : undefined;
  } catch {
    return undefined;
  }
}

/** Fails on a damaged text without quoting it, as the parser would: it holds tokens. */
export function parsePersistedState(text: string): Partial<RootState> {
  try {
    const stored: unknown = JSON.parse(text);
    if (stored && typeof stored === 'object') return stored;
  } catch {
    // Told below.
  }
  throw new Error('the stored text is damaged');
}

function mergeEntry(state: RootState): RootState | undefined {
  try {
    const text = localStorage.getItem(PERSISTED_STATE_KEY);
    if (!text) return undefined;
    // New records for the two slices: the signals of their selectors compare them.
    const root = { ...state, appState: { ...state.appState }, localAppState: { ...state.localAppState } };
    mergeStored(root, parsePersistedState(text));
    if (!isSigningIn(state) && isSigningIn(root)) Object.assign(root.appState, NO_SESSION);
    return rehydrateAppState(root);
  } catch (error) {
    console.log('error parsing state ', error);
    removeEntry();
    return undefined;
  }
}

/** There is a token, but no member yet. In any other tab than her own it would serve whoever comes next. */
function isSigningIn({ appState: { authentication, authenticationOauth } }: RootState): boolean {
  return !!authenticationOauth && !authentication;
}

/**
 * Treat the whole entry as a secret in clear text: the refresh token lies in it beside the key that opens it. It is never
 * logged or shown, and the next write after a sign-out holds no token.
 */
function writeEntry({ appState, localAppState }: RootState, { isNewSession }: { isNewSession: boolean }): void {
  try {
    // This tab may have slept meanwhile: it must bring back neither a member who has left nor a token that is out of date.
    const other = isNewSession ? undefined : otherSession(appState);
    if (other && memberKey(other.authentication) !== memberKey(appState.authentication)) return;
    const session = other && pick(other, SESSION_FIELDS);
    const kept = { appState: { ...keptAppState(appState), ...session }, eventState: {}, locationState: {} };
    const text = JSON.stringify({ ...kept, localAppState: pick(localAppState, LOCAL_FIELDS) }, withoutMenus);
    localStorage.setItem(PERSISTED_STATE_KEY, text);
  } catch {
    // Storage is full or forbidden. An error here would end every later change of the store, and an old entry would bring
    // back a member who has signed out.
    removeEntry();
  }
}

function removeEntry(): void {
  try {
    localStorage.removeItem(PERSISTED_STATE_KEY);
  } catch {
    // Without storage there is nothing to remove.
  }
}

/** Menus are large and lead in circles, wherever a restaurant or a line has one. */
function withoutMenus(key: string, value: unknown): unknown {
  return key === 'menu' || key === 'categoryProduct' ? undefined : value;
}

/** Leaves out what is large and comes back from the platform. */
function keptAppState(state: AppState): object {
  const { basket, authentication, lastSessionOrder: order } = state;
  return {
    ...pick(state, APP_FIELDS),
    basket: basket && omit(basket, ['products', 'restaurant', 'crosssell', 'gorvel']),
    authentication: authentication && omit(authentication, ['emailOptIn']),
    lastSessionOrder: order && {
      ...order,
      basket: order.basket && omit(order.basket, ['crosssell', 'gorvel', 'restaurant']),
      paymentData: order.paymentData && withoutCard(order.paymentData),
    },
  };
}

function pick<T extends object>(record: T, keys: (keyof T)[]): object {
  return Object.fromEntries(keys.map((key) => [key, record[key]]));
}
