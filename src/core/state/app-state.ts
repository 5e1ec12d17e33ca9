import type { Dayjs } from '../util/date';
import { LoyaltyPoints } from '../loyalty/loyalty-provider';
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

/** The last failure: its own fields, with `error` cut down to what a page shows. */
export interface ErrorRecord {
  error?: { message?: string; statusCode?: number; code?: number };
  [field: string]: unknown;
}

/**
 * What all pages share. Only `AppStateActions` and the providers change it; whoever reads a record must not write into it.
 * A field that nothing has set yet is absent.
 */
export interface AppState {
  searchLocations?: Restaurant[] | null;
  /** Whether the drawer with a restaurant's details is open. */
  isOpen?: boolean;
  activeDrawerLocation?: Restaurant | null;
  /** Carries its menu. */
  selectedLocation?: Restaurant | null;
  googleMap?: unknown;
  selectedMenu?: Menu | null;
  /** The menu that shows before a restaurant is chosen. */
  globalMenu?: Menu | null;
  /** Options of the product that is being put together. */
  selectedProductModifiers?: OptionGroup[] | null;
  categoryRedirect?: CategoryRedirect | null;
  productRedirect?: ProductRedirect | null;

  basket?: Basket | null;
  /** True once the basket has been loaded again in this run. */
  refreshed?: boolean;
  /** Whether the basket has passed validation since its last change. */
  basketWasValidated: boolean;
  /** Names of the lines that a new restaurant could not take over. */
  itemsnottransferred?: unknown[] | null;
  defaultTip?: boolean;
  userTip?: boolean;
  tipIndex?: number | null;
  defaultTipAppliedTo?: unknown;
  /** When the restaurant said that it had too many orders. */
  orderVolumeErrorMoment?: Dayjs | null;

  errors?: ErrorRecord | ErrorRecord[] | null;
  openAlert?: boolean;
  alertContent?: AlertModalConfig;
  confirmAlert: boolean;
  /** Names of the alerts that show only once in a run. */
  shownModals?: string[];

  authentication?: User | null;
  authenticationOauth?: OAuthToken | null;
  authenticationOauthLoyalty?: OAuthToken | null;
  cognitoUser?: CognitoUser | null;
  sessionmUser?: SessionMUser | null;
  punchhUser?: PunchhUser | null;
  /** True after the member has signed out by hand. */
  logout?: boolean;
  pendingAccountConfirmation?: PendingAccountConfirmation | null;
  /** The e-mail address to offer at the next sign-in, encrypted. */
  riddleInTheDark?: string | null;
  contactOptions?: ContactOptions | null;
  contactDetails?: ContactDetails | null;

  addresses?: UserDeliveryAddress[] | null;
  /** Newest first. */
  addressesGuest?: UserDeliveryAddress[];
  billingAccounts?: UserBillingAccount[] | null;
  favoriteLocations?: Restaurant[] | null;
  favoriteOrders?: FavoriteOrder[] | null;
  savedProducts?: SavedProduct[] | null;
  recent?: Order[] | null;

  /** Rewards that the basket can take. */
  rewards?: OloReward[] | null;
  loyaltyScheme?: LoyaltyScheme | null;
  loyaltyPoints?: LoyaltyPoints | null;
  walletRewards?: LoyaltyReward[] | null;
  /** Rewards that points can buy. */
  purchasableRewards?: LoyaltyStoreOffer[] | null;
  viewedRewards?: unknown;
  loyaltyChallenges: PunchhChallenge[];
  viewedChallengeTab: boolean;

  lastSessionOrder?: LastSessionOrder | null;
  confirmationPageViewed?: boolean;
  /** Orders whose guest has said "I am here". */
  curbsideArrivalOrders: Order[];
  /** The name typed for a favourite order. */
  favoriteName: string | null;

  homepageBanner?: CmsContent | null;
  inboxMessages?: unknown;
  /** The in-app address to return to. */
  redirect?: string | null;
  current?: unknown;
  mobileAppSettings?: MobileAppSettings | null;
  pushTokens?: PushTokens | null;
  kountSessionId: string | null;
  declinedToOpenApp: boolean;
}
