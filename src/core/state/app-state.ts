import { AlertModalConfig } from '../models/alert-modal-config.model';
import { OAuthToken } from '../models/auth-token.model';
import { Basket } from '../models/basket.model';
import { UserBillingAccount } from '../models/billing.model';
import { CmsContent } from '../models/cms-content.model';
import { ContactDetails, ContactOptions } from '../models/contact.model';
import { CognitoUser, PendingAccountConfirmation } from '../models/credential.model';
import { MobileAppSettings, PushTokens } from '../models/device-settings.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { LastSessionOrder } from '../models/last-session-order.model';
import { LoyaltyScheme } from '../models/loyalty-scheme.model';
import { Menu } from '../models/menu.model';
import { OloReward } from '../models/olo-reward.model';
import { OptionGroup } from '../models/option-group.model';
import { Order } from '../models/order.model';
import { PunchhChallenge, PunchhUser } from '../models/punchh.model';
import { CategoryRedirect, ProductRedirect } from '../models/redirect.model';
import { Restaurant } from '../models/restaurant.model';
import { LoyaltyReward, LoyaltyStoreOffer } from '../models/reward';
import { SavedProduct } from '../models/saved-product.model';
import { SessionMUser } from '../models/sessionm.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { User } from '../models/user.model';
import { LoyaltyPoints } from '../providers/loyalty-provider';
import type { Dayjs } from '../util/date';

/** A failure in the state. Its `error` may have a message for the guest. */
export interface ErrorRecord {
  error?: { message?: string; statusCode?: number; code?: number };
  [field: string]: unknown;
}

/**
 * The state that all pages share. Pages change it only through `AppStateActions`. Never modify its records. An optional
 * field is missing until it is set.
 */
export interface AppState {
  searchLocations?: Restaurant[] | null;
  /** Whether the drawer with a restaurant's details is open. */
  isOpen?: boolean;
  activeDrawerLocation?: Restaurant | null;
  /** Includes the restaurant's menu, but not if it comes from storage. */
  selectedLocation?: Restaurant | null;
  googleMap?: unknown;
  selectedMenu?: Menu | null;
  /** The menu of the restaurant `globalMenuId`. Only other brands show it. */
  globalMenu?: Menu | null;
  /** Options of the opened product. */
  selectedProductModifiers?: OptionGroup[] | null;
  categoryRedirect?: CategoryRedirect | null;
  productRedirect?: ProductRedirect | null;

  basket?: Basket | null;
  /**
   * The basket as it was before a move or a sign-in that has not succeeded so far. Until it is restored, the platform may
   * have it at another restaurant, or refuse it. After a reload it is a plain record, so make a `Basket` of it first.
   */
  basketToRestore?: Basket | null;
  /**
   * The basket of the last member who signed out, until they have it or other food again. The platform keeps it for
   * them. Without `member`, it belongs to a member whose sign-in had no response.
   */
  leftBasket?: { id: string; member?: string } | null;
  /** Whether `refreshBasket` has loaded the basket's restaurant since the app's start. */
  refreshed?: boolean;
  /** Whether the basket was validated. If the bag has done so, the checkout doesn't repeat it. */
  basketWasValidated: boolean;
  /** Names of the lines that couldn't be moved to a new restaurant. */
  itemsnottransferred?: unknown[] | null;
  defaultTip?: boolean;
  userTip?: boolean;
  tipIndex?: number | null;
  defaultTipAppliedTo?: unknown;
  /** Until when the restaurant is too busy for ASAP orders. */
  orderVolumeErrorMoment?: Dayjs | null;

  /** The last failure, or several failures and notes for one alert. */
  errors?: ErrorRecord | (ErrorRecord | string)[] | null;
  openAlert?: boolean;
  alertContent?: AlertModalConfig;
  confirmAlert: boolean;
  /** Names of alerts that were shown, and must not open again until the app restarts. */
  shownModals?: string[];

  authentication?: User | null;
  authenticationOauth?: OAuthToken | null;
  authenticationOauthLoyalty?: OAuthToken | null;
  cognitoUser?: CognitoUser | null;
  sessionmUser?: SessionMUser | null;
  punchhUser?: PunchhUser | null;
  /** Whether `USER_LOGGED_OUT` was dispatched since the app's start, also without a member. */
  logout?: boolean;
  pendingAccountConfirmation?: PendingAccountConfirmation | null;
  /** The encrypted e-mail address to suggest at the next sign-in. */
  riddleInTheDark?: string | null;
  contactOptions?: ContactOptions | null;
  contactDetails?: ContactDetails | null;

  addresses?: UserDeliveryAddress[] | null;
  /** Newest first. */
  addressesGuest?: UserDeliveryAddress[];
  billingAccounts?: UserBillingAccount[] | null;
  favoriteLocations?: Restaurant[] | null;
  /** `null` or missing until the orders are loaded, like `recent`. */
  favoriteOrders?: FavoriteOrder[] | null;
  savedProducts?: SavedProduct[] | null;
  recent?: Order[] | null;

  /** Rewards that can be applied to the basket. */
  rewards?: OloReward[] | null;
  loyaltyScheme?: LoyaltyScheme | null;
  loyaltyPoints?: LoyaltyPoints | null;
  walletRewards?: LoyaltyReward[] | null;
  /** Rewards that can be bought with points. */
  purchasableRewards?: LoyaltyStoreOffer[] | null;
  viewedRewards?: unknown;
  loyaltyChallenges: PunchhChallenge[];
  viewedChallengeTab: boolean;

  lastSessionOrder?: LastSessionOrder | null;
  confirmationPageViewed?: boolean;
  /** Numbers of the orders for which this device has reported the guest's arrival. */
  curbsideArrivalOrders: Pick<Order, 'oloid'>[];
  /** The name that was typed for a favourite order. */
  favoriteName: string | null;

  homepageBanner?: CmsContent | null;
  inboxMessages?: unknown;
  /** The URL in the app to return to. */
  redirect?: string | null;
  current?: unknown;
  mobileAppSettings?: MobileAppSettings | null;
  pushTokens?: PushTokens | null;
  kountSessionId: string | null;
  declinedToOpenApp: boolean;
}

/** An action with a type and, usually, a payload. */
export interface AppStateAction {
  type: string;
  payload?: unknown;
}

/** Types of the actions on the main slice, which `AppStateActions` inherits as its own constants. */
export abstract class AppStateActionType {
  static readonly SEARCH_LOCATIONS = 'SEARCH_LOCATIONS';
  static readonly SET_LOCATION = 'SET_LOCATION';
  static readonly SET_ERRORS = 'SET_ERRORS';
  static readonly SET_MAP = 'SET_MAP';
  static readonly SET_MENU = 'SET_MENU';
  static readonly SET_PRODUCT = 'SET_PRODUCT';
  static readonly SET_CATEGORY_REDIRECT = 'SET_CATEGORY_REDIRECT';
  static readonly SET_PRODUCT_REDIRECT = 'SET_PRODUCT_REDIRECT';
  static readonly SET_BASKET = 'SET_BASKET';
  static readonly SET_BASKET_TO_RESTORE = 'SET_BASKET_TO_RESTORE';
  static readonly SET_LEFT_BASKET = 'SET_LEFT_BASKET';
  static readonly SET_GLOBAL_MENU = 'SET_GLOBAL_MENU';
  static readonly ADD_RECENT = 'ADD_RECENT';
  static readonly AUTHENTICATE = 'AUTHENTICATE';
  static readonly AUTHENTICATE_OAUTH = 'AUTHENTICATE_OAUTH';
  static readonly AUTHENTICATE_GOOGLE = 'AUTHENTICATE_GOOGLE';
  static readonly RECENT = 'RECENT';
  static readonly USER_ADDRESSES = 'USER_ADDRESSES';
  static readonly USER_BILLING_ACCOUNTS = 'USER_BILLING_ACCOUNTS';
  static readonly USER_FAVORITE_LOCATIONS = 'USER_FAVORITE_LOCATIONS';
  static readonly USER_CONTACT_OPTIONS = 'USER_CONTACT_OPTIONS';
  static readonly USER_CONTACT_DETAILS = 'USER_CONTACT_DETAILS';
  static readonly OPEN_ALERT_MODAL = 'OPEN_ALERT_MODAL';
  static readonly CLOSE_ALERT_MODAL = 'CLOSE_ALERT_MODAL';
  static readonly USER_LOGGED_OUT = 'USER_LOGGED_OUT';
  static readonly SESSION_ENDED = 'SESSION_ENDED';
  static readonly MEMBER_CHANGED = 'MEMBER_CHANGED';
  static readonly ADD_GUEST_ADDRESS = 'ADD_GUEST_ADDRESS';
  static readonly SET_BASKET_HANDOFF_MODE = 'SET_BASKET_HANDOFF_MODE';
  static readonly SET_LAST_SESSION_ORDER = 'SET_LAST_SESSION_ORDER';
  static readonly FAVORITE_ORDERS = 'FAVORITE_ORDERS';
  static readonly SAVED_PRODUCTS = 'SAVED_PRODUCTS';
  static readonly BASKET_TRANSFER = 'BASKET_TRANSFER';
  static readonly CLEAR_NON_TRANSFERABLE = 'CLEAR_NON_TRANSFERABLE';
  static readonly CONFIRM_ALERT = 'CONFIRM_ALERT';
  static readonly DISCARD_ALERT = 'DISCARD_ALERT';
  static readonly SET_FAVORITE_NAME = 'SET_FAVORITE_NAME';
  static readonly SET_CLUB_FORM = 'SET_CLUB_FORM';
  static readonly SET_REDIRECT = 'SET_REDIRECT';
  static readonly SET_CURRENT = 'SET_CURRENT';
  static readonly MARK_BASKET_TIP = 'MARK_BASKET_TIP';
  static readonly SHOWN_MODAL = 'SHOWN_MODAL';
  static readonly SET_DASHBOARD_SEEN = 'SET_DASHBOARD_SEEN';
  static readonly SET_DEFAULT_TIP = 'SET_DEFAULT_TIP';
  static readonly SET_USER_TIP = 'SET_USER_TIP';
  static readonly SET_TIP_INDEX = 'SET_TIP_INDEX';
  static readonly LIST_REWARDS = 'LIST_REWARDS';
  static readonly LOYALTY_SCHEME = 'LOYALTY_SCHEME';
  static readonly SESSIONM_USER = 'SESSIONM_USER';
  static readonly LOYALTY_POINTS = 'LOYALTY_POINTS';
  static readonly PURCHASABLE_REWARDS = 'PURCHASABLE_REWARDS';
  static readonly WALLET_REWARDS = 'WALLET_REWARDS';
  static readonly SET_INBOX_MESSAGES = 'SET_INBOX_MESSAGES';
  static readonly CONFIRMATION_PAGE_VIEWED = 'CONFIRMATION_PAGE_VIEWED';
  static readonly VIEWED_REWARDS = 'VIEWED_REWARDS';
  static readonly VIEWED_CHALLENGE_TAB = 'VIEWED_CHALLENGE_TAB';
  static readonly MOBILE_APP_SETTINGS = 'MOBILE_APP_SETTINGS';
  static readonly SET_REFRESHED = 'SET_REFRESHED';
  static readonly SET_HOMEPAGE_BANNER = 'SET_HOMEPAGE_BANNER';
  static readonly KOUNT_SESSION = 'KOUNT_SESSION';
  static readonly DECLINED_TO_OPEN_APP = 'DECLINED_TO_OPEN_APP';
  static readonly PUNCHH_USER = 'PUNCHH_USER';
  static readonly COGNITO_USER = 'COGNITO_USER';
  static readonly BASKET_VALIDATED = 'BASKET_VALIDATED';
  static readonly PENDING_ACCOUNT_CONFIRMATION = 'PENDING_ACCOUNT_CONFIRMATION';
  static readonly CURBSIDE_ARRIVAL_ORDERS = 'CURBSIDE_ARRIVAL_ORDERS';
  static readonly SET_RIDDLE_IN_THE_DARK = 'RIDDLE_IN_THE_DARK';
  static readonly SET_PUNCHH_CHALLENGES = 'SET_PUNCHH_CHALLENGES';
  static readonly SET_ORDER_VOLUME_ERROR_MOMENT = 'SET_ORDER_VOLUME_ERROR_MOMENT';
  static readonly TOGGLE_LOCATION_DRAWER = 'TOGGLE_LOCATION_DRAWER';
  static readonly ACTIVE_DRAWER_LOCATION = 'ACTIVE_DRAWER_LOCATION';
  static readonly AUTHENTICATE_OAUTH_LOYALTY = 'AUTHENTICATE_OAUTH_LOYALTY';
  static readonly PUSH_TOKENS = 'PUSH_TOKENS';
}
