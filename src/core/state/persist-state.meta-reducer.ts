import { ActionReducer, INIT } from '@ngrx/store';
import { omit } from '../util/omit';
import { AppState, AppStateAction } from './app-state';
import { LocalAppState } from './local-app-state';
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
    writeEntry(next);
    return rehydrateAppState(next);
  };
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
    return rehydrateAppState(mergeStored(root, parsePersistedState(text)));
  } catch (error) {
    console.log('error parsing state ', error);
    removeEntry();
    return undefined;
  }
}

/**
 * Treat the whole entry as a secret in clear text: the refresh token lies in it beside the key that opens it. It is never
 * logged or shown, and the next write after a sign-out holds no token.
 */
function writeEntry({ appState, localAppState }: RootState): void {
  try {
    const kept = { appState: keptAppState(appState), eventState: {}, locationState: {} };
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
