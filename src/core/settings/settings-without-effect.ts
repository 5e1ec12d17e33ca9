/** Settings that nothing reads. They are allowed because the settings of brands and deployments may contain them. */
export interface SettingsWithoutEffect {
  // Build, target and shell
  devToolsEnabled?: boolean;
  suggestMobileApp?: boolean;
  supportsInAppReviews?: boolean;
  supportsFirebase?: boolean;
  supportsContextMenu?: boolean;
  hideAndroidButtons?: boolean;
  useIonPopover?: boolean;
  liveUpdateAsap?: boolean;
  globalAlert?: boolean;
  metaKeywords?: string;
  seoDescription?: string;
  gaID?: string;
  gaSendID?: string;

  // API and transport
  gorvelAdvancedSearch?: boolean | null;
  validateBasket?: boolean;

  // Identity
  supportsGorvelIDP?: boolean;
  migrateUser?: boolean;
  recaptchaKey?: string | null; // the forms have no captcha
  googleOauthClientId?: string | null;
  sessionmResponseType?: string | null;
  sessionmScope?: string;
  sessionmApi?: string | null;
  sessionmStoreEligibilityKeys?: string[];
  sessionmRewardStore?: string | null;
  punchhEndpointSignUp?: string | null;

  // Loyalty
  redemptionPolling?: boolean;
  rewardsInfo?: string;
  flipRewardsCard?: boolean;
  showRewardSuccessInModal?: boolean;
  showRewardSuccessPopover?: boolean;
  alertCouponError?: boolean;

  // Payment
  disableGiftCards?: boolean;
  disableCoupons?: boolean;
  addGiftCardViaButton?: boolean;

  // Maps and location search
  geocodeThreshold?: number;
  gmapStaticApi?: string;
  gmapGeocodeApi?: string;
  mapDropletImageMobileSelected?: string;
  locationSearchMinimumCharacters?: number;
  locationSearchPlaceholder?: string;
  locationSearchPlaceholderRegion?: string;
  locationSearchPlaceholderDelivery?: string;

  // Menu and products
  s3prefix?: string;
  displayAdditionalSidesModal?: boolean; // the option group's metadata decides
  submitSpecialInstructionsViaButton?: boolean; // instructions are sent with the product
  showCategoryDescription?: boolean;
  showAvailability?: boolean;
  featuredAlwaysRouteToFinder?: boolean;
  canEditSpecialInstructions?: boolean;
  canAutoRemoveProducts?: boolean;

  // Order time and hand-off
  cateringThreshold?: number;
  enableOrderAheadUI?: boolean;

  // Bag and tips
  autoSelectTip?: boolean;
  displayTipOnBagComponent?: boolean;
  disableTipping?: boolean;

  // Orders, favourites and dialog texts
  canModifyRecentOrder?: boolean;
  buttonLabel?: string;
  cancelTitle?: string;
  cancelDescription?: string;
  continueCancel?: string;
  discardCancel?: string;
  modifyTitle?: string;
  modifyDescription?: string;
  continueModify?: string;
  discardModify?: string;
  locationAvailabilityTitle?: string;
  locationAvailabilityDescription?: string;
  locationAvailabilityButton?: string;
  deliveryTimeDescription?: string;

  // Missing in the production settings
  supportsApiV5?: boolean; // not the same as supportsAPIv5
  hcaptchaKey?: string;
  supportsGorvelMFA?: boolean;
  canStackRewards?: boolean;
  supportsSpecialInstructions?: boolean;
}
