import { AppState } from './app-state';
import { EventState } from './event-state';

/** What makes a session. All tabs share it. */
export const NO_SESSION = {
  authentication: null,
  authenticationOauth: null,
  cognitoUser: null,
} satisfies Partial<AppState>;

/** What each tab has loaded for a member. */
export const NO_MEMBER_DATA = {
  walletRewards: null,
  loyaltyPoints: null,
  loyaltyScheme: null,
  purchasableRewards: null,
  authenticationOauthLoyalty: null,
  sessionmUser: null,
  punchhUser: null,
  pendingAccountConfirmation: null,
  contactOptions: null,
  contactDetails: null,
  // An empty list would tell the next member that she has none.
  favoriteOrders: null,
  recent: null,
  savedProducts: null,
  addresses: [],
  billingAccounts: [],
  favoriteLocations: [],
  curbsideArrivalOrders: [],
  rewards: [],
  loyaltyChallenges: [],
} satisfies Partial<AppState>;

/** Reports that hold a profile or an address. */
export const NO_MEMBER_REPORTS = {
  accountCreated: null,
  accountUpdated: null,
  startOrder: null,
  checkout: null,
  orderCancelled: null,
} satisfies Partial<EventState>;
