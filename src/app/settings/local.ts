import { Hosting } from './hosting';

const PLATFORM = 'http://localhost:3000';
const OUTSIDE = `${PLATFORM}/demo/outside`;
const site = (name: string) => `${OUTSIDE}?site=${name}`;

/** For developers and tests. The local platform replaces other sites and most outside services. */
export const HOSTING: Hosting = {
  platform: {
    envName: 'local',
    apiBaseUrl: `${PLATFORM}/api`,
    apiClientId: 'mapleys',
    gorvelCMSClient: 'Mapleys',
    oauthProvider: 'mapleys',
    globalMenuId: 84451,
    hiddenLocationExtRefs: ['999'],
  },
  company: {
    site: site('mapleys'),
    privacyRequests: site('privacy-requests'),
    feedback: site('feedback'),
    franchising: site('mapleys-franchising'),
    giftCards: site('mapleys-gift-cards'),
    facebook: site('facebook/mapleys'),
    instagram: site('instagram/mapleys'),
    twitter: site('twitter/mapleys'),
    youtube: site('youtube/mapleys'),
  },
  services: {
    map: {
      mapboxAccessToken: 'local',
      mapboxStyleUrl: `${PLATFORM}/stub/map-style.json`,
      mapboxVersionUrlJs: `${PLATFORM}/stub/map.js`,
      mapboxVersionUrlCss: `${PLATFORM}/stub/map.css`,
    },
    cards: { pciProxyJs: `${PLATFORM}/stub/card-fields.js`, pciProxyMerchantId: '1100000000' },
    otherCards: { oloCheckoutJs: `${PLATFORM}/stub/checkout-frame.js`, oloCheckoutBrandAccessId: 'local' },
    botProtection: {
      cloudflareTurnstileSiteKey: 'local-challenge-site-key',
      challengeScriptUrl: `${PLATFORM}/stub/challenge.js`,
    },
    remoteValues: { firebaseInitOptions: { apiKey: 'local' }, firebaseModulesUrl: `${PLATFORM}/stub/` },
    customerData: {
      mParticleKey: 'local',
      mParticleKeyWeb: 'local',
      mParticleScriptUrl: `${PLATFORM}/stub/customer-data.js`,
    },
    messages: { brazeWebApiKey: '00000000-0000-4000-8000-000000000000', brazeBaseUrl: `${PLATFORM}/stub/cards` },
    tagManager: { tagManagerIds: ['GTM-LOCAL'], tagManagerScriptUrl: `${PLATFORM}/stub/tag-manager.js` },
    survey: { smgFeedbackUrl: `${PLATFORM}/stub/feedback.js`, smgSubscriptionId: '' },
    attribution: null,
    appBanner: null,
    optionPictures: null,
  },
  phone: {
    iosAppLink: OUTSIDE,
    androidAppLink: OUTSIDE,
    cognitoRedirectUri: '', // empty: the site that is open
    merchantIdentifier: 'merchant.local',
  },
  kiosk: { kioskLocationId: 101 },
  tiers: { dev: null, staging: null },
};
