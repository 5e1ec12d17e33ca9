import { AppStateAction, AppStateActionType as Type } from './app-state';
import { ActionName, PayloadOf } from './dispatcher';
import { EventStateActionType as Event } from './event-state';

/** Actions that take this value. */
type NameFor<Value> = { [Name in ActionName]: Value extends PayloadOf<Name> ? Name : never }[ActionName];

const RECORDS: NameFor<null>[] = [
  Type.WALLET_REWARDS,
  Type.LOYALTY_POINTS,
  Type.LOYALTY_SCHEME,
  Type.PURCHASABLE_REWARDS,
  Type.AUTHENTICATE_OAUTH_LOYALTY,
  Type.SESSIONM_USER,
  Type.PUNCHH_USER,
  Type.PENDING_ACCOUNT_CONFIRMATION,
  Type.USER_CONTACT_OPTIONS,
  Type.USER_CONTACT_DETAILS,
  // An empty list would tell the next member that she has none.
  Type.FAVORITE_ORDERS,
  Type.RECENT,
  // Reports that hold a profile or an address.
  Event.ACCOUNT_CREATED,
  Event.ACCOUNT_UPDATED,
  Event.START_ORDER,
  Event.CHECKOUT,
  Event.CANCEL,
];

const LISTS: NameFor<never[]>[] = [
  Type.USER_ADDRESSES,
  Type.USER_BILLING_ACCOUNTS,
  Type.USER_FAVORITE_LOCATIONS,
  Type.SAVED_PRODUCTS,
  Type.CURBSIDE_ARRIVAL_ORDERS,
  Type.LIST_REWARDS,
  Type.SET_PUNCHH_CHALLENGES,
];

/** Actions that end the session in the store. All tabs share it. */
export const SESSION: AppStateAction[] = [Type.AUTHENTICATE, Type.AUTHENTICATE_OAUTH, Type.COGNITO_USER].map(
  (type) => ({
    type,
    payload: null,
  }),
);

/** Actions that empty what was loaded for a member, in each tab apart. */
export const MEMBER_DATA: AppStateAction[] = [
  ...RECORDS.map((type) => ({ type, payload: null })),
  ...LISTS.map((type) => ({ type, payload: [] })),
];
