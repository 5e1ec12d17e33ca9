import { SettingsWithoutEffect } from './settings-without-effect';

/** Options for the finder's map: camera, pins and search. */
export interface EnhancedMapFeatures {
  enableFilters?: boolean;
  autoScrollLocationList?: boolean;
  pollForLocationPermissions?: boolean;
  showSearchRadius?: boolean;
  searchRadiusHollow?: boolean;
  searchRadiusFillColor?: string;
  searchRadiusBorderThickness?: number;
  animateMapPinOnInteract?: boolean;
  suppressSearchThisArea?: boolean;
  trackUserLocation?: boolean;
  suppressLocationMarkerEvent?: boolean;
  disablePitch?: boolean;
  offsetMapCenter?: boolean;
  offsetShowPaddingDebugVisuals?: boolean;
  offsetTopPadding?: number;
  offsetRightPadding?: number;
  offsetBottomPadding?: number;
  offsetLeftPadding?: number;
}

interface MinuteRange {
  lower: number;
  upper: number;
}

/**
 * Settings that differ between brands, targets and deployments. Any key may be missing. Defaults are in the code that
 * reads the key.
 */
export interface Settings extends SettingsWithoutEffect {
  // Build, target and shell
  production?: boolean;
  envName?: string; // without "prod" in it, the developer pages are available
  gorvelEnv?: string; // see GorvelEnvType
  isMobileApp?: boolean;
  isKiosk?: boolean;
  kioskLocationId?: number | null; // the kiosk's restaurant
  supportsHIM?: boolean; // a kiosk prints receipts through its hardware hub
  useCustomKioskKeyboard?: boolean;
  supportsInAppBrowser?: boolean;
  requireOnBoarding?: boolean;
  requireForcedUpdate?: boolean;
  firebaseUpdateKey?: string; // remote config key of the oldest supported version
  firebaseOptionalUpdateKey?: string; // remote config key of the recommended version
  firebaseInitOptions?: Record<string, string> | null;
  supportsBarcodeScanning?: boolean;
  showGlobalFooter?: boolean;
  showComponentFooter?: boolean;
  iosAppLink?: string;
  androidAppLink?: string;
  vendorName?: string;
  seoKeywords?: string;

  // API and transport
  apiBaseUrl?: string; // scheme, host and the path "/api"
  mobileApiBaseUrl?: string;
  apiClientId?: string; // the tenant
  supportsAPIv5?: boolean; // version 5 of the platform: profiles, "/olo" paths, stores
  gorvelCMSClient?: string; // prefix of the content types
  enableApiCdn?: boolean;
  switchApiHostToHostDomainForWeb?: boolean;
  sendXhrWithCredentials?: boolean;
  enableNativeHTTP?: boolean;
  notifyCloudflareOnRouteChange?: boolean;
  enableCloudflareManagedChallengeInterceptor?: boolean;
  enableCloudflareTurnstile?: boolean;
  cloudflareTurnstileSiteKey?: string;
  precheckValidateBasketValidity?: boolean; // validating a basket also sends its time mode and hand-off
  disableValidationOnDiscounts?: boolean; // after a change of rewards, loads the basket instead of validating it
  hiddenLocationExtRefs?: string[]; // `extref` of restaurants that searches leave out

  // Identity
  ssoProvider?: string; // a value of SsoProviderType
  oauthProvider?: string; // sent with OAuth tokens
  guestOnly?: boolean;
  requireCompleteProfile?: boolean;
  salesForceProfile?: boolean; // contact options contain only the opt-in for text messages; some sign-ins fail
  supportsEditAccountInfo?: boolean;
  showMissingPasswordRequirement?: boolean; // the password hint lists only missing rules; our forms don't show it
  loginRedirectToDashboard?: boolean;
  autoDeleteDuplicateAddresses?: boolean; // deletes duplicates instead of only hiding them
  facebookAppId?: string;
  siwaWebClientId?: string | null;
  siwaRedirectURI?: string | null;
  siwaJSLibrary?: string;
  cognito?: boolean;
  cognitoRedirectUri?: string;
  cognitoCallbackRedirectUri?: string;
  azure?: boolean;
  azureResponseType?: string | null;
  azureClientId?: string | null;
  azureEndpoint?: string | null;
  azureUserinfoEndpoint?: string | null;
  azureSignupEndpoint?: string | null;
  azureLogoutEndpoint?: string | null;
  azureRedirectUri?: string | null;
  azureLogoutRedirectUri?: string | null;
  thanx?: boolean;
  thanxResponseType?: string;
  thanxClientId?: string | null;
  thanxEndpoint?: string | null;
  thanxRedirectUri?: string | null;
  sessionm?: boolean;
  sessionmRedirectUri?: string | null;
  sessionmUseOauth?: boolean;
  sessionmSfSync?: boolean;
  sessionmClientId?: string | null;
  sessionmOauthEndpoint?: string | null;
  sessionmApiKey?: string | null;
  punchh?: boolean;
  punchhResponseType?: string;
  punchhClientId?: string | null;
  punchhEndpoint?: string | null;
  punchhRedirectUri?: string | null;
  punchhUseRedirectPortal?: boolean;
  kount?: boolean; // card payments include a session id for fraud protection
  kountDeviceIdUrl?: string | null;
  kountClientId?: string; // our id at the service for fraud protection

  // Loyalty
  loyaltyProvider?: string; // a value of LoyaltyProviderType
  starTrackerEnabled?: boolean;
  canTrackRWGToken?: boolean; // Reserve with Google
  emptyRewardImage?: string;

  // Payment
  requirePCI?: boolean; // card fields come from an external script
  pciProxyJs?: string;
  pciProxyMerchantId?: string;
  oloCheckoutJs?: string;
  oloCheckoutBrandAccessId?: string;
  activePciCheckoutProduct?: string; // default provider of the card fields; a restaurant can set another
  fallbackPciCheckoutProduct?: string; // "PCI_PROXY": used if the other provider doesn't load
  merchantIdentifier?: string | null; // for Apple Pay in the phone app
  giftCardTypes?: string[];
  excludeBillingSchemesById?: number[];
  excludeBillingSchemesByName?: string[];
  addCreditCardViaButton?: boolean; // if off, the checkout selects a payment even if there is no default
  enableGiftCardRecaptcha?: boolean;
  giftCardLinkout?: string;

  // Maps and location search
  mapProvider?: string; // a value of MapProviderType
  geocodeProvider?: string;
  geocodeFallback?: string; // "google" or "mapbox": suggests places if the other fails
  gmapKey?: string;
  mapboxAccessToken?: string;
  mapboxStyleUrl?: string;
  mapboxVersionUrlCss?: string;
  mapboxVersionUrlJs?: string;
  enhancedMapFeatures?: EnhancedMapFeatures;
  mapDropletImageMobile?: string;
  mapDropletImageDesktop?: string;
  mapDropletImageDesktopSelected?: string;
  canDisableMap?: boolean; // if off, `UtilService.isMobile` treats every window as narrow
  locationSearchRadius?: number;
  locationSearchLimit?: number;
  locationSearchDebounce?: number; // milliseconds
  states?: Record<string, string>;
  provinces?: Record<string, string>;
  s3LocationImages?: string;

  // Menu and products
  globalMenuId?: number; // restaurant with a menu for all; our pages show only its disclaimers
  globalMenuAutoRedirect?: boolean;
  filterCategory?: string | null; // top-level categories with this "display" are left out
  utensilCategorySlug?: string | null;
  redirectToFirstCategory?: boolean;
  dynamicCalories?: boolean;
  nutritionalIconMapping?: Record<string, string>;
  supportsDynamicIcons?: boolean;
  s3Bucket?: string; // replaced by s3CDNUrl in the URLs of option images
  s3CDNUrl?: string;
  emptyProductImage?: string;
  emptyCategoryImage?: string;
  productImageId?: string; // names of image groups, like the next five
  categoryImageId?: string;
  productMobileImageId?: string;
  productCategoryImageId?: string;
  productMobileCategoryImageId?: string;
  categoryMobileImageId?: string;
  crossSellMaxProducts?: number;
  redirectToCartAfterAddItem?: boolean;
  hideHandoffWhenItemNotSupported?: boolean;

  // Order time and hand-off
  orderWindow?: MinuteRange; // minutes that are added to the lead time, to show a range
  emptyBasketLeadTime?: MinuteRange; // orderWindow for an empty basket
  offsetOrderTime?: boolean; // raises lead times below orderTimeOffsetMinutes; in baskets, only for pickup and curbside
  orderTimeOffsetMinutes?: number;
  showTimeReadyRange?: boolean;
  countDownReadyTime?: boolean;
  canSelectFutureDay?: boolean;
  canCancelTimeSelection?: boolean;
  alwaysRequireTimeSelection?: boolean;
  timeSelectionAtCheckout?: boolean;
  bypassHandoffModeSelection?: boolean;
  dosNotSupportOrders2CloseOffset?: number; // no ASAP orders in these minutes before closing, and often no others
  dosNotSupportOrdersAtOpeningOffset?: number; // often no orders in these minutes after the full hour of the opening
  deliveryMustBeAdvance?: boolean; // the restaurant's own delivery must be ordered for a later day
  disableDelivery?: boolean;
  validateMinimumDelivery?: boolean;
  displayMinimumOrderConfirmation?: boolean;
  displayDeliveryUnavailableModal?: boolean;
  limitDispatchAttemptStores?: number; // maximum number of restaurants tried for a delivery address
  stronglySuggestCurbside?: boolean; // keeps curbside even if the car's details are missing
  defaultPickupMessage?: string;
  defaultCurbsideMessage?: string;
  defaultDispatchMessage?: string;
  availabilityMessage?: string;
  availabilityOnlineUnsupported?: string;
  availability3rdPartyDelivery?: string;
  availabilityMessages?: Record<string, string>; // the platform's text → our text

  // Bag and tips
  tipAmountDollars?: number[];
  tipAmountPercents?: number[];
  tipThresholdEnabled?: boolean; // suggests percentages from tipThreshold on; if off, always dollars
  tipThreshold?: number;
  tipIndexDefault?: number;
  tipAuto?: boolean; // adjusts the tip from the start, even if none was chosen
  tipResetOnThresholdChange?: boolean;
  autoFormatCurrencyInput?: boolean; // typed digits are cents

  // Orders, favourites and dialog texts
  alwaysNotifyOnModifyOrder?: boolean;
  searchForAssociatedFavorite?: boolean;
  singleFavoriteOnly?: boolean;
  showOrderDetailsInModal?: boolean;
  deleteFavoriteTitle?: string;
  deleteFavoriteDescription?: string;
  continueDelete?: string;
  discardDelete?: string;
  addFavoriteTitle?: string;
  addFavoriteDescription?: string;
  continueAdding?: string;
  discardAdding?: string;

  // Analytics and engagement
  enableGTMTracking?: boolean;
  enableFirebaseAnalytics?: boolean;
  gtmGAVersion?: string; // format of the events for the tag manager; by default, that of gaEventBuilder
  gaEventBuilder?: string; // format of the events for Firebase
  tagManagerIds?: string[];
  disableAnalyticsAutoInit?: boolean;
  mParticleKey?: string;
  mParticleKeyWeb?: string;
  brazeWebApiKey?: string;
  brazeBaseUrl?: string;
  brazeContentCards?: boolean;
  appsFlyerDevKey?: string; // tracks campaigns, and opens their links in the phone app
  appsFlyerAppIds?: Record<string, { ios?: string; android?: string }>; // by tenant, "default" or "development"
  appsFlyerBannerKey?: string; // shows a banner for the phone app on the web site
  smgSubscriptionId?: string;
  smgFeedbackUrl?: string;

  // Missing in the production settings: off, or the default, until a deployment sets them
  challengeScriptUrl?: string; // replaces Cloudflare's script for the bot challenge
  tagManagerScriptUrl?: string; // replaces the tag manager's own script
  mParticleScriptUrl?: string; // replaces the script of the customer-data service
  firebaseModulesUrl?: string; // replaces Google's folder of Firebase modules
  loggerLevels?: string[];
  logToApiEnabled?: boolean;
  supportsApiLogger?: boolean; // some failed requests are also reported to the platform's log
  include86ItemsInMenuRequestOlo?: boolean; // requests sold-out products, too
  include86ModifiersInModifiersRequestOlo?: boolean; // requests sold-out options, too
  requestSubcategorizedMenu?: boolean;
  disablePciProxyEndpoints?: boolean;
  olopay?: boolean;
  olopayEnv?: string;
  prepaidProvider?: { scripts?: string[] };
  maxCalendarDayRequest?: number;
  radarBaseUrl?: string;
  radarKey?: string;
  radarLimitRegionOnly?: string;
  radarLimitToCountries?: string[];
  cfpd?: string; // password of the client certificate, reversed and in Base64
  pxEnabled?: boolean;
  automation?: boolean;
  idpInterceptorIgnoredRoutes?: string[];
  apiV5NullableProfileFields?: string[];
  cognitoClientId?: string;
  cognitoEndpoint?: string;
  cognitoResponseType?: string;
  guestRelationsLink?: string; // URL to request an account's deletion, mostly "mailto:"
  canCombineCouponsWithRewards?: boolean;
  modifierImageId?: string;
  modifierMobileImageId?: string;
  modalMobileBreakpoint?: number; // pixels
  recentOrdersDays?: number;
  supportsDynamicCMSTips?: boolean;
  resetTipAfterCheckout?: boolean;
  addFavoriteSubTitle?: string;
  canCheckForHandoffParam?: boolean;
  menuSchema?: { type?: string; priceRange?: string; servesCuisine?: string };
  supportsNullificationOfAnalyticsEcom?: boolean;

  /** Values that were chosen in the debug view before a reload. They are not applied again. */
  environmentOverrides?: Record<string, unknown>;
}
