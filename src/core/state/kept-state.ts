import { omit } from '../util/omit';
import { AppState } from './app-state';
import { LocalAppState } from './local-app-state';
import { isSameSession, Session, sessionOf } from './member';
import { NO_SESSION } from './member-data';
import { mergeStored } from './merge-stored';
import { rehydrateAppState } from './rehydrate-app-state';
import { withoutCard } from './remembered-order';
import type { RootState } from './root.reducers';

/**
 * The part of the state that outlives a run, as it lies in storage. Other tabs may run an older or a newer build: its form stays.
 * Treat it as a secret in clear text: the refresh token lies in it beside the key that opens it.
 */
export interface KeptState {
  appState: Partial<AppState>;
  localAppState: Partial<LocalAppState>;
}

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

/** Fails on a damaged text without quoting it, as the parser would: it holds tokens. */
export function parseKept(text: string): KeptState {
  try {
    const { appState, localAppState } = JSON.parse(text);
    return { appState: appState ?? {}, localAppState: localAppState ?? {} };
  } catch {
    throw new Error('the stored text is damaged');
  }
}

export function keptText({ appState, localAppState }: KeptState): string {
  return JSON.stringify({ appState, eventState: {}, locationState: {}, localAppState }, withoutMenus);
}

/** What a tab has to keep, without what is large and comes back from the platform. */
export function keptOf({ appState, localAppState }: RootState): KeptState {
  const { basket, authentication, lastSessionOrder: order } = appState;
  const lean = {
    basket: basket && omit(basket, ['products', 'restaurant', 'crosssell', 'gorvel']),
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

/** Whether there is something new to keep: another record, for none is ever written into. */
export function isKeptChanged(before: RootState, now: RootState): boolean {
  return (
    APP_FIELDS.some((field) => before.appState[field] !== now.appState[field]) ||
    LOCAL_FIELDS.some((field) => before.localAppState[field] !== now.localAppState[field])
  );
}

/**
 * What storage shall hold after a change in this tab; nothing when it must stay as it is. `known` is the session that this tab
 * has last found or left there. What has not changed here stays as it is stored: another tab may have placed the order.
 */
export function keptAfter(stored: KeptState, before: RootState, now: RootState, known: Session): KeptState | undefined {
  const own = keptOf(now);
  const [was, is] = [sessionOf(before.appState), sessionOf(now.appState)];
  const isNew = !isSameSession(was, is);
  const other = otherSession(stored, known);
  // This tab may have slept: it must bring back neither a member who has left nor, below, a token that is out of date.
  const isSignIn = isNew && !!(is.member ?? is.token);
  if (other && other.member !== known.member && !isSignIn) return undefined;
  // Nothing stays of a member who leaves or is followed by another, whatever other tabs have kept of her.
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

/** What two tabs have made of the same state in the same moment. Where both have changed a field, the present one stays. */
export function bothChanges(before: KeptState, lost: KeptState, present: KeptState): KeptState {
  const [old, other, member] = [before, lost, present].map(({ appState }) => sessionOf(appState).member);
  // Whoever comes or goes brings or takes all that is hers.
  if (member !== old) return present;
  if (other !== old) return lost;
  return {
    appState: { ...present.appState, ...lostFields(before.appState, lost.appState, present.appState) },
    localAppState: {
      ...present.localAppState,
      ...lostFields(before.localAppState, lost.localAppState, present.localAppState),
    },
  };
}

/** Who has signed in or out in another tab, or renewed her token there. An entry that names nobody at all tells nothing. */
export function otherSession({ appState }: KeptState, known: Session): Session | undefined {
  const session = sessionOf(appState);
  return appState.authentication === undefined || isSameSession(session, known) ? undefined : session;
}

/** The part that tells who is signed in. */
export function sessionPart({ appState }: KeptState): KeptState {
  return { appState: pick(appState, SESSION_FIELDS), localAppState: {} };
}

/** The state with what another tab, or the last run, has stored. */
export function withKept(root: RootState, { appState, localAppState }: KeptState): RootState {
  return rehydrateAppState({
    ...root,
    appState: mergeStored(root.appState, forTab(root.appState, appState)),
    localAppState: mergeStored(root.localAppState, localAppState),
  });
}

/**
 * While somebody signs in there is a token, but no member yet. The tab in which she does so knows best; in any other one the
 * token would serve whoever comes next.
 */
function forTab(own: AppState, stored: Partial<AppState>): Partial<AppState> {
  if (isSigningIn(own)) return omit(stored, SESSION_FIELDS);
  return isSigningIn(stored) ? { ...stored, ...NO_SESSION } : stored;
}

function isSigningIn({ authentication, authenticationOauth }: Partial<AppState>): boolean {
  return !!authenticationOauth && !authentication;
}

/** What is stored, for the fields that this tab has not changed. One that is missing there was unknown to the tab that wrote. */
function untouched<T extends object>(fields: (keyof T)[], stored: Partial<T>, before: T, now: T): Partial<T> {
  return pick<Partial<T>>(
    stored,
    fields.filter((field) => field in stored && before[field] === now[field]),
  );
}

function lostFields<T extends object>(before: T, lost: T, present: T): Partial<T> {
  const isAsBefore = (field: keyof T) => JSON.stringify(present[field]) === JSON.stringify(before[field]);
  return pick<Partial<T>>(lost, (Object.keys(lost) as (keyof T)[]).filter(isAsBefore));
}

/** Whether this tab has only changed, or dropped, a bag in whose place another tab has put a new one or none. */
function isOldBag(stored: Partial<AppState>, before: AppState, now: AppState): boolean {
  const old = before.basket?.id;
  return 'basket' in stored && stored.basket?.id !== old && [old, undefined].includes(now.basket?.id);
}

/** Menus are large and lead in circles, wherever a restaurant or a line has one. */
function withoutMenus(key: string, value: unknown): unknown {
  return key === 'menu' || key === 'categoryProduct' ? undefined : value;
}

function pick<T extends object>(record: T, keys: (keyof T)[]): Partial<T> {
  return Object.fromEntries(keys.map((key) => [key, record[key]])) as Partial<T>;
}
