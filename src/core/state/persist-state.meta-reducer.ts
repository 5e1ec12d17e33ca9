import { ActionReducer, INIT } from '@ngrx/store';
import { omit } from '../util/omit';
import { AppState, AppStateAction } from './app-state';
import { LocalAppState } from './local-app-state';
import { isSameSession, Session, sessionOf } from './member';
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
  'leftBasket',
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

/** The session in the entry as this tab has last read or written it. */
let known: Session = sessionOf({});

/** The entry as this tab has last read or written it, and its own records at that moment. */
let entry: { text: string; stored: Partial<AppState>; own: Partial<AppState> } | undefined;

type RootReducer = ActionReducer<RootState, AppStateAction>;

/** Carries a part of the store across launches and tabs: takes it in at the start and when asked, else writes it. */
export function persistStateMetaReducer(reducer: RootReducer): RootReducer {
  return (state, action) => {
    const next = reducer(state, action);
    const isAsked = action.type === INIT || action.type.includes(STORAGE_UPDATED);
    const merged = isAsked && mergeEntry(next);
    if (merged) return merged;
    const root = rehydrateAppState(next);
    const isNewSession = !state || !isSameSession(sessionOf(state.appState), sessionOf(root.appState));
    writeEntry(root, isNewSession ? undefined : otherSession());
    return root;
  };
}

/** What another tab has stored, if it has signed somebody in or out or renewed her token, and this one has not taken it in. */
export function otherSession(): Partial<AppState> | undefined {
  try {
    const text = localStorage.getItem(PERSISTED_STATE_KEY);
    const stored = text ? parsePersistedState(text).appState : undefined;
    // An entry in which nobody has ever signed in or out tells nothing.
    return stored?.authentication === undefined || isSameSession(sessionOf(stored), known) ? undefined : stored;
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
    const stored = parsePersistedState(text);
    known = sessionOf(stored.appState ?? {});
    const merged = rehydrateAppState(
      mergeStored(root, { ...stored, appState: forTab(state.appState, stored.appState) }),
    );
    entry = { text, stored: stored.appState ?? {}, own: merged.appState };
    return merged;
  } catch (error) {
    console.log('error parsing state ', error);
    removeEntry();
    return undefined;
  }
}

/**
 * While somebody signs in there is a token, but no member yet. The tab in which she does so knows best; in any other one the
 * token would serve whoever comes next.
 */
function forTab(own: AppState, stored: Partial<AppState> = {}): Partial<AppState> {
  if (isSigningIn(own)) return omit(stored, SESSION_FIELDS);
  return isSigningIn(stored) ? { ...stored, ...NO_SESSION } : stored;
}

function isSigningIn({ authentication, authenticationOauth }: Partial<AppState>): boolean {
  return !!authenticationOauth && !authentication;
}

/**
 * Treat the whole entry as a secret in clear text: the refresh token lies in it beside the key that opens it. It is never
 * logged or shown, and the next write after a sign-out holds no token.
 */
function writeEntry({ appState, localAppState }: RootState, other?: Partial<AppState>): void {
  try {
    // This tab may have slept meanwhile: it must bring back neither a member who has left nor a token that is out of date.
    if (other && sessionOf(other).member !== known.member) return;
    const session = other && pick(other, SESSION_FIELDS);
    const present = localStorage.getItem(PERSISTED_STATE_KEY);
    const stored = { ...keptAppState(appState), ...unchangedHere(appState, present), ...session };
    const kept = { appState: stored, eventState: {}, locationState: {} };
    const text = JSON.stringify({ ...kept, localAppState: pick(localAppState, LOCAL_FIELDS) }, withoutMenus);
    // Another tab's change may not have arrived here yet: who has nothing new to keep must not write over it.
    if (text !== present) localStorage.setItem(PERSISTED_STATE_KEY, text);
    entry = { text, stored, own: appState };
    if (!other) known = sessionOf(appState);
  } catch {
    // Storage is full or forbidden. An error here would end every later change of the store, and an old entry would bring
    // back a member who has signed out.
    removeEntry();
  }
}

/**
 * What this tab has not touched since it last saw the entry stays as it is stored: another tab may have placed the order or
 * changed the bag meanwhile. A field that isn't there was never emptied: that tab has written before it heard of it. Who is signed
 * in has rules of its own.
 */
function unchangedHere(own: AppState, text: string | null): Partial<AppState> {
  if (!text || !entry) return {};
  const stored = text === entry.text ? entry.stored : (parsePersistedState(text).appState ?? {});
  const before = entry.own;
  return pick(
    stored,
    APP_FIELDS.filter((field) => field in stored && own[field] === before[field] && !SESSION_FIELDS.includes(field)),
  );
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
