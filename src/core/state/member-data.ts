import { AppState } from './app-state';
import { EventState } from './event-state';

/** Clears the session, which all tabs share. */
export const NO_SESSION = {
  authentication: null,
  authenticationOauth: null,
  cognitoUser: null,
} satisfies Partial<AppState>;

/** Clears the member's other data. */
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
  // `null`, because an empty list would mean that the next member has none.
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

/** Clears reports with personal data. */
export const NO_MEMBER_REPORTS = {
  accountCreated: null,
  accountUpdated: null,
  startOrder: null,
  checkout: null,
  orderCancelled: null,
} satisfies Partial<EventState>;
