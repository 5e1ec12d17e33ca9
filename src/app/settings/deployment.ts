import { Hosting } from './hosting';

/**
 * Where the app runs for real guests: `npm run build -- web --deploy` takes this file in place of `local.ts`. What stands empty
 * is still to be entered, and stops that build. `null` leaves a service or a link out; each line says what the app does then.
 */
export const HOSTING: Hosting = {
  /** The ordering platform. Nothing works without it. */
  platform: {
    envName: 'prod', // name of this deployment; without "prod" in it the developer pages are open to everybody
    apiBaseUrl: '', // the platform under the site's own name, as "https://order.example.com/api"
    apiClientId: 'mapleys', // your company there; also needs its line in brands.data.ts and its name in production.ts
    gorvelCMSClient: 'Mapleys', // begins the names of your content types there
    oauthProvider: 'mapleys', // the name of your sign-in there
    globalMenuId: 84451, // id of the restaurant whose menu shows before a guest has chosen hers
    hiddenLocationExtRefs: ['999'], // external references of restaurants that nobody finds, as for trials; may be []
  },

  /** The company's other web sites. The paths of their pages are in company-pages.ts. */
  company: {
    site: '', // as "https://www.example.com": privacy policy, terms, nutrition and more
    privacyRequests: '', // site that takes wishes as "Do Not Sell My Info"
    feedback: '', // site behind "Contact Us"
    giftCards: null, // site that sells gift cards; without it, no such link
    // Only the footer has these links, and it shows only with `showComponentFooter: true` in production.ts.
    franchising: null, // site for those who want a restaurant
    facebook: null, // the company's page there, here and below
    instagram: null,
    twitter: null,
    youtube: null,
  },

  services: {
    /** Mapbox. Without it, the finder has its list alone. */
    map: {
      mapboxAccessToken: '', // the public token, "pk.…"
      mapboxStyleUrl: '', // as "mapbox://styles/example/id"
      mapboxVersionUrlJs: 'https://api.mapbox.com/mapbox-gl-js/v3.5.1/mapbox-gl.js',
      mapboxVersionUrlCss: 'https://api.mapbox.com/mapbox-gl-js/v3.5.1/mapbox-gl.css',
    },
    /** Fields for card numbers, which the payment service draws. Without them, nobody can enter a new card. */
    cards: {
      pciProxyJs: '', // address of its script
      pciProxyMerchantId: '', // ten digits
    },
    /** The same by another service, { oloCheckoutJs, oloCheckoutBrandAccessId }: needed where a restaurant asks for it. */
    otherCards: null,
    /** Cloudflare. Without it, a guest who has to prove herself leaves the page for that, and loses what she has typed. */
    botProtection: {
      cloudflareTurnstileSiteKey: '',
    },
    /** Firebase, { firebaseInitOptions }. Without it, nobody is asked to agree to new terms or to update an old phone app. */
    remoteValues: null,
    /** mParticle, { mParticleKeyWeb }, and mParticleKey for the phone app. Without it, nothing is reported there. */
    customerData: null,
    /**
     * Braze, { brazeWebApiKey, brazeBaseUrl }. In browsers it needs a consent manager that sets the cookie `OptanonConsent`.
     * Without either, its places show the pictures of your editors.
     */
    messages: null,
    /** Google, { tagManagerIds }. Without it, the web site reports no visits. */
    tagManager: null,
    /** SMG, { smgFeedbackUrl, smgSubscriptionId }, for the phone app alone. Without it, no guest is asked for an opinion. */
    survey: null,
    /** AppsFlyer, { appsFlyerDevKey, appsFlyerAppIds }. Without it, links from advertisements open the phone app's first page. */
    attribution: null,
    /** AppsFlyer, { appsFlyerBannerKey }. Without it, the web site doesn't speak of the phone app. */
    appBanner: null,
    /** { s3Bucket, s3CDNUrl }: pictures of options under the first address are fetched from the second. Without it, as they are. */
    optionPictures: null,
  },

  phone: {
    iosAppLink: '', // the app's page in the store, where it asks for updates and reviews
    androidAppLink: '',
    cognitoRedirectUri: '', // the web site, as "https://order.example.com": outside sign-ins come back to it, and so to the app
    merchantIdentifier: null, // as "merchant.com.example"; without it, no Apple Pay in the phone app. The web site needs none
  },

  kiosk: {
    apiBaseUrl: '', // the platform under the name of the kiosks' own site, as "https://kiosk.example.com/api"
    kioskLocationId: null, // id of the restaurant where it stands; without it, the machine's own position tells
  },

  /** { apiBaseUrl, mobileApiBaseUrl } of the platform's trial runs, between which the hidden debug view can change. */
  tiers: { dev: null, staging: null },
};
