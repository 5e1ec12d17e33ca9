import { omit } from '../util/omit';
import { AppState } from './app-state';
import { LocalAppState } from './local-app-state';
import { isSameSession, Session, sessionOf } from './member';
import { NO_SESSION } from './member-data';
import { mergeStored } from './merge-stored';
import { rehydrateAppState } from './rehydrate-app-state';
import { withoutCard } from './remembered-order';
import type { RootState } from './root.reducers';

/** The key of the stored state in local storage. */
export const PERSISTED_STATE_KEY = 'gorvel-state';

/**
 * The stored part of the state. Only add optional fields, because other tabs may run an older or newer build. Treat it
 * as clear text: it contains the refresh token together with its key.
 */
export interface KeptState {
  appState: Partial<AppState>;
  localAppState: Partial<LocalAppState>;
  /** Ids of the latest writes that this state contains, newest last. Missing in the text of an earlier build. */
  writes?: string[];
  /** The number of sign-ins and sign-outs so far. The state with the higher number has the current session. */
  sessions?: number;
}

const APP_FIELDS: (keyof AppState)[] = [
  'authentication',
  'basket',
  'basketToRestore',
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

/** Throws if the text is damaged, but without quoting it, because it contains tokens. */
export function parseKept(text: string): KeptState {
  try {
    const { appState, localAppState, writes, sessions } = JSON.parse(text);
    return { appState: appState ?? {}, localAppState: localAppState ?? {}, writes, sessions };
  } catch {
    throw new Error('the stored text is damaged');
  }
}

export function keptText({ appState, localAppState, ...history }: KeptState): string {
  return JSON.stringify({ appState, eventState: {}, locationState: {}, localAppState, ...history }, withoutMenus);
}

/** Returns the state to store. Leaves out card data, and some data that the platform can send again. */
export function keptOf({ appState, localAppState }: RootState): KeptState {
  const { basket, basketToRestore, authentication, lastSessionOrder: order } = appState;
  const lean = {
    basket: basket && omit(basket, ['products', 'restaurant', 'crosssell', 'gorvel']),
    basketToRestore: basketToRestore && omit(basketToRestore, ['restaurant', 'crosssell', 'gorvel']),
    authentication: authentication && omit(authentication, ['emailOptIn']),
    lastSessionOrder: order && {
      ...order,
      basket: order.basket && omit(order.basket, ['crosssell', 'gorvel', 'restaurant']),
      paymentData: order.paymentData && withoutCard(order.paymentData),
    },
  };
  return {
    appState: { ...pick(appState, APP_FIELDS), ...(lean as Partial<AppState>) },
    localAppState: pick(localAppState, LOCAL_FIELDS),
  };
}

/** Whether a stored field has changed. Comparing references is enough, because records are never modified. */
export function isKeptChanged(before: RootState, now: RootState): boolean {
  return (
    APP_FIELDS.some((field) => before.appState[field] !== now.appState[field]) ||
    LOCAL_FIELDS.some((field) => before.localAppState[field] !== now.localAppState[field])
  );
}

/**
 * Returns what to store after a change in this tab; `undefined` to leave storage unchanged. `known` is the stored
 * session that this tab last saw. While the member is the same, fields that this tab hasn't changed keep their stored
 * values, because another tab may have changed them.
 */
export function keptAfter(stored: KeptState, before: RootState, now: RootState, known: Session): KeptState | undefined {
  const own = keptOf(now);
  const [was, is] = [sessionOf(before.appState), sessionOf(now.appState)];
  const isNew = !isSameSession(was, is);
  const other = otherSession(stored, known);
  // This tab may have been inactive. It must not restore a member who has signed out or, below, an old token.
  const isSignIn = isNew && !!(is.member ?? is.token);
  if (other && other.member !== known.member && !isSignIn) return undefined;
  // After a sign-out or a change of the member, drop the previous member's data that other tabs have stored.
  const last = sessionOf(stored.appState).member;
  if (isNew && last && last !== is.member) return own;
  const session = isNew ? own : other && stored;
  return {
    appState: {
      ...own.appState,
      ...untouched(APP_FIELDS, stored.appState, before.appState, now.appState),
      ...(isOldBag(stored.appState, before.appState, now.appState) && pick(stored.appState, ['basket'])),
      ...(session && pick(session.appState, SESSION_FIELDS)),
    },
    localAppState: {
      ...own.localAppState,
      ...untouched(LOCAL_FIELDS, stored.localAppState, before.localAppState, now.localAppState),
    },
  };
}

/**
 * Returns the session if another tab has changed it: by a sign-in, a sign-out or a new token. Ignores records without
 * `authentication`.
 */
export function otherSession({ appState }: KeptState, known: Session): Session | undefined {
  const session = sessionOf(appState);
  return appState.authentication === undefined || isSameSession(session, known) ? undefined : session;
}

/** Returns only the session's fields. */
export function sessionPart({ appState }: KeptState): KeptState {
  return { appState: pick(appState, SESSION_FIELDS), localAppState: {} };
}

/** Adds the state that another tab or the last run has stored. */
export function withKept(root: RootState, { appState, localAppState }: KeptState): RootState {
  return rehydrateAppState({
    ...root,
    appState: mergeStored(root.appState, withoutKnownBasket(root.appState, forTab(root.appState, appState))),
    localAppState: mergeStored(root.localAppState, localAppState),
  });
}

/** Whether storage has another basket than this tab, or a changed one. */
export function isBasketChanged({ basket: own }: AppState, { basket }: Partial<AppState>): boolean {
  return mergeStored({ basket: own }, { basket }).basket !== own;
}

/**
 * During a sign-in there is a token, but no member. Only the tab of the sign-in may use it, otherwise another member
 * could get the token.
 */
function forTab(own: AppState, stored: Partial<AppState>): Partial<AppState> {
  if (isSigningIn(own)) return omit(stored, SESSION_FIELDS);
  return isSigningIn(stored) ? { ...stored, ...NO_SESSION } : stored;
}

/**
 * Ignores the stored copy of a basket whose lines this tab has, because storage has only its totals. Lines and totals
 * of different responses would contradict each other.
 */
function withoutKnownBasket({ basket: own }: AppState, stored: Partial<AppState>): Partial<AppState> {
  const { id, vendorid } = stored.basket ?? {};
  const isKnown = !!own?.products.length && own.id === id && own.vendorid === vendorid;
  return isKnown ? omit(stored, ['basket']) : stored;
}

function isSigningIn({ authentication, authenticationOauth }: Partial<AppState>): boolean {
  return !!authenticationOauth && !authentication;
}

/**
 * Returns the stored values of the fields that this tab hasn't changed. Skips missing fields, for which the other tab
 * had no value.
 */
function untouched<T extends object>(fields: (keyof T)[], stored: Partial<T>, before: T, now: T): Partial<T> {
  return pick<Partial<T>>(
    stored,
    fields.filter((field) => field in stored && before[field] === now[field]),
  );
}

/** Whether another tab has replaced or removed the basket, while this tab has only changed or removed the old one. */
function isOldBag(stored: Partial<AppState>, before: AppState, now: AppState): boolean {
  const old = before.basket?.id;
  return 'basket' in stored && stored.basket?.id !== old && [old, undefined].includes(now.basket?.id);
}

/** Leaves out menus and their products, because they are large and contain circular references. */
function withoutMenus(key: string, value: unknown): unknown {
  return key === 'menu' || key === 'categoryProduct' ? undefined : value;
}

function pick<T extends object>(record: T, keys: (keyof T)[]): Partial<T> {
  return Object.fromEntries(keys.map((key) => [key, record[key]])) as Partial<T>;
}
