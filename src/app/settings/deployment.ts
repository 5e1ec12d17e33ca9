import { Hosting } from './hosting';

/**
 * The settings for real guests: `npm run build -- web --deploy` uses this file instead of `local.ts`. That build stops
 * if a setting that it needs is empty. `null` leaves out a service or a link; the comments say what the app does then.
 */
export const HOSTING: Hosting = {
  /** The ordering platform, which the app always needs. */
  platform: {
    envName: 'prod', // name of this deployment; without "prod" in it, the developer pages are open to everyone
    apiBaseUrl: '', // the platform under the site's own host name, such as "https://order.example.com/api"
    apiClientId: 'mapleys', // your company's name on the platform; also needs entries in brands.data.ts and production.ts
    gorvelCMSClient: 'Mapleys', // the beginning of your content types' names on the platform
    oauthProvider: 'mapleys', // name of your sign-in on the platform
    globalMenuId: 84451, // id of the restaurant whose notes about ingredients are shown if a restaurant has none
    hiddenLocationExtRefs: ['999'], // external references of restaurants to hide, for example for tests; may be []
  },

  /** The company's other web sites. The paths of their pages are in company-pages.ts. */
  company: {
    site: '', // such as "https://www.example.com": privacy policy, terms, nutrition and more
    privacyRequests: '', // site for requests such as "Do Not Sell My Info"
    feedback: '', // site for the guests' feedback, also behind "Contact Us"
    giftCards: null, // site that sells gift cards; `null` removes the link
    // These links are only in the footer, which needs `showComponentFooter: true` in production.ts.
    franchising: null, // site for people who want to open a restaurant
    facebook: null, // URL of the company's page, like the next three
    instagram: null,
    twitter: null,
    youtube: null,
  },

  services: {
    /** Mapbox. Without it, the finder shows only its list. */
    map: {
      mapboxAccessToken: '', // the public token, "pk.…"
      mapboxStyleUrl: '', // such as "mapbox://styles/example/id"
      mapboxVersionUrlJs: 'https://api.mapbox.com/mapbox-gl-js/v3.5.1/mapbox-gl.js',
      mapboxVersionUrlCss: 'https://api.mapbox.com/mapbox-gl-js/v3.5.1/mapbox-gl.css',
    },
    /** The payment service's fields for card numbers. Without these and `otherCards`, guests can't enter a new card. */
    cards: {
      pciProxyJs: '', // URL of the service's script
      pciProxyMerchantId: '', // ten digits
    },
    /** The card fields of another service, { oloCheckoutJs, oloCheckoutBrandAccessId }. Some restaurants need them. */
    otherCards: null,
    /** Cloudflare. Without it, guests in browsers leave the page to prove that they are human, and lose their input. */
    botProtection: {
      cloudflareTurnstileSiteKey: '',
    },
    /**
     * Firebase, { firebaseInitOptions }. Without it, guests of the web site aren't asked to accept new terms. The phone
     * app's native project has its own key.
     */
    remoteValues: null,
    /** mParticle, { mParticleKeyWeb }, and mParticleKey for the phone app. Without it, mParticle gets no reports. */
    customerData: null,
    /**
     * Braze, { brazeWebApiKey, brazeBaseUrl }. In browsers, it needs a consent manager that sets the cookie
     * `OptanonConsent`. Without Braze or the consent, the app shows your editors' pictures instead.
     */
    messages: null,
    /** Google, { tagManagerIds }. Without it, the web site sends no reports to Google. */
    tagManager: null,
    /** SMG, { smgFeedbackUrl, smgSubscriptionId }, only for the phone app. Without it, there is no survey. */
    survey: null,
    /** AppsFlyer, { appsFlyerDevKey, appsFlyerAppIds }. Without it, the phone app ignores links from advertisements. */
    attribution: null,
    /** AppsFlyer, { appsFlyerBannerKey }. Without it, the web site shows no banner for the phone app. */
    appBanner: null,
    /**
     * { s3Bucket, s3CDNUrl }: pictures of options from the first URL are loaded from the second. Without it, their URLs
     * don't change.
     */
    optionPictures: null,
  },

  phone: {
    iosAppLink: '', // the app's page in the app store, which the app opens for updates and reviews
    androidAppLink: '',
    cognitoRedirectUri: '', // the web site, such as "https://order.example.com", which returns guests to the app after an outside sign-in
    merchantIdentifier: null, // such as "merchant.com.example"; without it, no Apple Pay in the phone app. The web site needs none
  },

  kiosk: {
    apiBaseUrl: '', // the platform under the host name of the kiosks' own site, such as "https://kiosk.example.com/api"
    kioskLocationId: null, // id of the restaurant where the kiosk is; without it, the kiosk uses its own position
  },

  /** { apiBaseUrl, mobileApiBaseUrl } of the platform's test systems, which the hidden debug view can select. */
  tiers: { dev: null, staging: null },
};
