/** How far the camera, the pins and the search of the finder's map go. */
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
 * What differs between brands, targets and deployments. Each key may be missing; whoever reads one brings its default,
 * and takes null, 0 and the empty text for "off". Where it says "no effect", nothing reads the key: the ordering platform's
 * settings have it, and some deployment may still give it.
 */
export interface Settings {
  // Build, target and shell
  production?: boolean;
  envName?: string; // local runs hold no "prod" here, which opens the developer pages
  devToolsEnabled?: boolean; // no effect
  gorvelEnv?: string; // compared with the values of GorvelEnvType
  isMobileApp?: boolean;
  isKiosk?: boolean;
  kioskLocationId?: number | null; // the one restaurant of a kiosk
  supportsHIM?: boolean; // a kiosk prints receipts through its hardware hub
  useCustomKioskKeyboard?: boolean;
  suggestMobileApp?: boolean; // no effect
  supportsInAppBrowser?: boolean;
  requireOnBoarding?: boolean;
  supportsInAppReviews?: boolean; // no effect
  requireForcedUpdate?: boolean;
  firebaseUpdateKey?: string; // remote key of the oldest version that still runs
  firebaseOptionalUpdateKey?: string; // remote key of the version to recommend
  supportsFirebase?: boolean; // no effect
  firebaseInitOptions?: Record<string, string> | null;
  supportsBarcodeScanning?: boolean;
  supportsContextMenu?: boolean; // no effect
  hideAndroidButtons?: boolean; // no effect
  useIonPopover?: boolean; // no effect
  liveUpdateAsap?: boolean; // no effect
  globalAlert?: boolean; // no effect
  showGlobalFooter?: boolean;
  showComponentFooter?: boolean;
  iosAppLink?: string;
  androidAppLink?: string;
  vendorName?: string;
  seoKeywords?: string;
  metaKeywords?: string; // no effect
  seoDescription?: string; // no effect
  gaID?: string; // no effect
  gaSendID?: string; // no effect

  // API and transport
  apiBaseUrl?: string; // scheme, host and the path "/api"
  mobileApiBaseUrl?: string;
  apiClientId?: string; // the tenant
  supportsAPIv5?: boolean; // version 5 of the platform: profiles, "/olo" paths, stores
  gorvelCMSClient?: string; // prefix of the content types
  gorvelAdvancedSearch?: boolean | null; // no effect
  enableApiCdn?: boolean;
  switchApiHostToHostDomainForWeb?: boolean;
  sendXhrWithCredentials?: boolean;
  enableNativeHTTP?: boolean;
  notifyCloudflareOnRouteChange?: boolean;
  enableCloudflareManagedChallengeInterceptor?: boolean;
  enableCloudflareTurnstile?: boolean;
  cloudflareTurnstileSiteKey?: string;
  precheckValidateBasketValidity?: boolean; // validating a basket also asks whether its time still holds
  validateBasket?: boolean; // no effect
  disableValidationOnDiscounts?: boolean; // a reward makes the basket load again, not validate
  hiddenLocationExtRefs?: string[]; // restaurants that no search shows

  // Identity
  ssoProvider?: string; // a value of SsoProviderType
  oauthProvider?: string; // sent with OAuth tokens
  supportsGorvelIDP?: boolean; // no effect
  guestOnly?: boolean;
  requireCompleteProfile?: boolean;
  migrateUser?: boolean; // no effect
  salesForceProfile?: boolean; // contact options hold the opt-in by text message alone
  supportsEditAccountInfo?: boolean;
  showMissingPasswordRequirement?: boolean; // no effect: no form shows this hint
  loginRedirectToDashboard?: boolean;
  autoDeleteDuplicateAddresses?: boolean; // repeated saved addresses are not only hidden
  recaptchaKey?: string | null; // no effect: the forms have no such challenge
  googleOauthClientId?: string | null; // no effect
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
  sessionmResponseType?: string | null; // no effect
  sessionmRedirectUri?: string | null;
  sessionmScope?: string; // no effect
  sessionmApi?: string | null; // no effect
  sessionmUseOauth?: boolean;
  sessionmSfSync?: boolean;
  sessionmStoreEligibilityKeys?: string[]; // no effect
  sessionmClientId?: string | null;
  sessionmOauthEndpoint?: string | null;
  sessionmApiKey?: string | null;
  sessionmRewardStore?: string | null; // no effect
  punchh?: boolean;
  punchhResponseType?: string;
  punchhClientId?: string | null;
  punchhEndpoint?: string | null;
  punchhRedirectUri?: string | null;
  punchhEndpointSignUp?: string | null; // no effect
  punchhUseRedirectPortal?: boolean;
  kount?: boolean; // device data for fraud protection
  kountDeviceIdUrl?: string | null;
  kountClientId?: string; // the merchant's id at the service, for new accounts

  // Loyalty
  loyaltyProvider?: string; // a value of LoyaltyProviderType
  redemptionPolling?: boolean; // no effect
  starTrackerEnabled?: boolean;
  canTrackRWGToken?: boolean; // Reserve with Google
  emptyRewardImage?: string;
  rewardsInfo?: string; // no effect
  flipRewardsCard?: boolean; // no effect
  showRewardSuccessInModal?: boolean; // no effect
  showRewardSuccessPopover?: boolean; // no effect
  alertCouponError?: boolean; // no effect

  // Payment
  requirePCI?: boolean; // card fields are drawn by an outside script
  pciProxyJs?: string;
  pciProxyMerchantId?: string;
  oloCheckoutJs?: string;
  oloCheckoutBrandAccessId?: string;
  activePciCheckoutProduct?: string; // draws the card fields when the restaurant names no other
  fallbackPciCheckoutProduct?: string; // draws them when the first does not load
  merchantIdentifier?: string | null; // Apple Pay in the phone app; the web needs none
  giftCardTypes?: string[];
  excludeBillingSchemesById?: number[];
  excludeBillingSchemesByName?: string[];
  addCreditCardViaButton?: boolean; // off: the first payment tile is chosen on entry
  enableGiftCardRecaptcha?: boolean;
  giftCardLinkout?: string;
  disableGiftCards?: boolean; // no effect
  disableCoupons?: boolean; // no effect
  addGiftCardViaButton?: boolean; // no effect

  // Maps and location search
  mapProvider?: string; // a value of MapProviderType
  geocodeProvider?: string;
  geocodeFallback?: string; // asked when the first provider fails
  geocodeThreshold?: number; // no effect
  gmapKey?: string;
  gmapStaticApi?: string; // no effect
  gmapGeocodeApi?: string; // no effect
  mapboxAccessToken?: string;
  mapboxStyleUrl?: string;
  mapboxVersionUrlCss?: string;
  mapboxVersionUrlJs?: string;
  enhancedMapFeatures?: EnhancedMapFeatures;
  mapDropletImageMobile?: string;
  mapDropletImageDesktop?: string;
  mapDropletImageMobileSelected?: string; // no effect
  mapDropletImageDesktopSelected?: string;
  canDisableMap?: boolean; // the finder starts without its map
  locationSearchRadius?: number;
  locationSearchLimit?: number;
  locationSearchDebounce?: number; // milliseconds
  locationSearchMinimumCharacters?: number; // no effect
  locationSearchPlaceholder?: string; // no effect
  locationSearchPlaceholderRegion?: string; // no effect
  locationSearchPlaceholderDelivery?: string; // no effect
  states?: Record<string, string>;
  provinces?: Record<string, string>;
  s3LocationImages?: string;

  // Menu and products
  globalMenuId?: number; // the restaurant whose menu shows before one is chosen
  globalMenuAutoRedirect?: boolean;
  filterCategory?: string | null; // categories with this "display" are left out
  utensilCategorySlug?: string | null;
  redirectToFirstCategory?: boolean;
  dynamicCalories?: boolean;
  nutritionalIconMapping?: Record<string, string>;
  supportsDynamicIcons?: boolean;
  s3prefix?: string; // no effect: no page shows pictures from there
  s3Bucket?: string; // replaced by s3CDNUrl in the addresses of option images
  s3CDNUrl?: string;
  emptyProductImage?: string;
  emptyCategoryImage?: string;
  productImageId?: string; // names of image groups, here and below
  categoryImageId?: string;
  productMobileImageId?: string;
  productCategoryImageId?: string;
  productMobileCategoryImageId?: string;
  categoryMobileImageId?: string;
  crossSellMaxProducts?: number;
  displayAdditionalSidesModal?: boolean; // no effect: each option's own layout tells what opens a dialog
  redirectToCartAfterAddItem?: boolean;
  submitSpecialInstructionsViaButton?: boolean; // no effect: instructions go along with the product
  hideHandoffWhenItemNotSupported?: boolean;
  showCategoryDescription?: boolean; // no effect
  showAvailability?: boolean; // no effect
  featuredAlwaysRouteToFinder?: boolean; // no effect
  canEditSpecialInstructions?: boolean; // no effect
  canAutoRemoveProducts?: boolean; // no effect

  // Order time and hand-off
  orderWindow?: MinuteRange; // added to the lead time for a range of ready times
  emptyBasketLeadTime?: MinuteRange; // the same for an empty basket
  offsetOrderTime?: boolean; // raises shorter lead times to orderTimeOffsetMinutes
  orderTimeOffsetMinutes?: number;
  showTimeReadyRange?: boolean;
  countDownReadyTime?: boolean;
  canSelectFutureDay?: boolean;
  canCancelTimeSelection?: boolean;
  alwaysRequireTimeSelection?: boolean;
  timeSelectionAtCheckout?: boolean;
  bypassHandoffModeSelection?: boolean;
  dosNotSupportOrders2CloseOffset?: number; // minutes before closing without order times
  dosNotSupportOrdersAtOpeningOffset?: number; // minutes after opening without order times
  deliveryMustBeAdvance?: boolean; // our own delivery only on later days
  disableDelivery?: boolean;
  validateMinimumDelivery?: boolean;
  displayMinimumOrderConfirmation?: boolean;
  displayDeliveryUnavailableModal?: boolean;
  limitDispatchAttemptStores?: number; // restaurants tried for one delivery address
  stronglySuggestCurbside?: boolean; // the details form may be closed unfilled
  cateringThreshold?: number; // no effect
  enableOrderAheadUI?: boolean; // no effect
  defaultPickupMessage?: string;
  defaultCurbsideMessage?: string;
  defaultDispatchMessage?: string;
  availabilityMessage?: string;
  availabilityOnlineUnsupported?: string;
  availability3rdPartyDelivery?: string;
  availabilityMessages?: Record<string, string>; // from the text of the platform to ours

  // Bag and tips
  tipAmountDollars?: number[];
  tipAmountPercents?: number[];
  tipThresholdEnabled?: boolean; // dollars below tipThreshold, percents from there on
  tipThreshold?: number;
  tipIndexDefault?: number;
  tipAuto?: boolean; // the tip follows the bag
  tipResetOnThresholdChange?: boolean;
  autoFormatCurrencyInput?: boolean; // typed digits are cents
  autoSelectTip?: boolean; // no effect
  displayTipOnBagComponent?: boolean; // no effect
  disableTipping?: boolean; // no effect

  // Orders, favourites and dialog texts
  alwaysNotifyOnModifyOrder?: boolean;
  searchForAssociatedFavorite?: boolean;
  singleFavoriteOnly?: boolean;
  showOrderDetailsInModal?: boolean;
  canModifyRecentOrder?: boolean; // no effect
  deleteFavoriteTitle?: string;
  deleteFavoriteDescription?: string;
  continueDelete?: string;
  discardDelete?: string;
  addFavoriteTitle?: string;
  addFavoriteDescription?: string;
  continueAdding?: string;
  discardAdding?: string;
  buttonLabel?: string; // no effect
  cancelTitle?: string; // no effect
  cancelDescription?: string; // no effect
  continueCancel?: string; // no effect
  discardCancel?: string; // no effect
  modifyTitle?: string; // no effect
  modifyDescription?: string; // no effect
  continueModify?: string; // no effect
  discardModify?: string; // no effect
  locationAvailabilityTitle?: string; // no effect
  locationAvailabilityDescription?: string; // no effect
  locationAvailabilityButton?: string; // no effect
  deliveryTimeDescription?: string; // no effect

  // Analytics and engagement
  enableGTMTracking?: boolean;
  enableFirebaseAnalytics?: boolean;
  gtmGAVersion?: string; // form of the events
  gaEventBuilder?: string; // form of the events
  tagManagerIds?: string[];
  disableAnalyticsAutoInit?: boolean;
  mParticleKey?: string;
  mParticleKeyWeb?: string;
  brazeWebApiKey?: string;
  brazeBaseUrl?: string;
  brazeContentCards?: boolean;
  appsFlyerDevKey?: string; // measures where those who open the phone app come from
  appsFlyerAppIds?: Record<string, { ios?: string; android?: string }>; // by tenant, "default" for all others
  appsFlyerBannerKey?: string; // shows visitors of the web site that there is a phone app
  smgSubscriptionId?: string;
  smgFeedbackUrl?: string;

  // Not in the production text: off, or the reader's default, until a deployment sets them
  challengeScriptUrl?: string; // script of the bot challenge, when not Cloudflare's own
  tagManagerScriptUrl?: string; // script of the tag manager, when not the service's own
  mParticleScriptUrl?: string; // script of the customer-data service, when not its own
  firebaseModulesUrl?: string; // folder of Firebase's modules, when not Google's
  loggerLevels?: string[];
  logToApiEnabled?: boolean;
  supportsApiLogger?: boolean; // failures are also sent to the platform's log
  supportsApiV5?: boolean; // no effect; not supportsAPIv5
  include86ItemsInMenuRequestOlo?: boolean; // sold-out products
  include86ModifiersInModifiersRequestOlo?: boolean; // sold-out options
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
  cfpd?: string; // opens the client certificate
  pxEnabled?: boolean;
  automation?: boolean;
  idpInterceptorIgnoredRoutes?: string[];
  apiV5NullableProfileFields?: string[];
  cognitoClientId?: string;
  cognitoEndpoint?: string;
  cognitoResponseType?: string;
  hcaptchaKey?: string; // no effect
  supportsGorvelMFA?: boolean; // no effect
  guestRelationsLink?: string; // address, mostly "mailto:", to which members write who want to cancel their account
  canCombineCouponsWithRewards?: boolean;
  canStackRewards?: boolean; // no effect
  modifierImageId?: string;
  modifierMobileImageId?: string;
  modalMobileBreakpoint?: number; // pixels
  recentOrdersDays?: number;
  supportsDynamicCMSTips?: boolean;
  resetTipAfterCheckout?: boolean;
  addFavoriteSubTitle?: string;
  supportsSpecialInstructions?: boolean; // no effect
  canCheckForHandoffParam?: boolean;
  menuSchema?: { type?: string; priceRange?: string; servesCuisine?: string };
  supportsNullificationOfAnalyticsEcom?: boolean;

  /** What the debug view stored. Shown there, never applied at a start. */
  environmentOverrides?: Record<string, unknown>;
}
