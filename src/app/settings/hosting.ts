import { Settings } from '../../core/settings/settings';
import type { Tenant } from './brands.data';

/** These settings, each with a value. */
type Given<Key extends keyof Settings> = { [Name in Key]-?: NonNullable<Settings[Name]> };

/** Where one tier of the platform answers; the phone app may have an address of its own. */
export type ApiAddresses = Given<'apiBaseUrl' | 'mobileApiBaseUrl'>;

/**
 * Where the app runs: `local.ts` is a developer's machine and every test, `deployment.ts` the real thing, with a word on each
 * line. All of it is needed, but for what can be null: that is left out then. What an app for the web, a phone or a kiosk is
 * like stands in `target.*.ts` instead.
 */
export interface Hosting {
  platform: Given<
    'envName' | 'apiBaseUrl' | 'gorvelCMSClient' | 'oauthProvider' | 'globalMenuId' | 'hiddenLocationExtRefs'
  > & { apiClientId: Tenant };

  /** The company's other web sites. `company-pages.ts` has the path of each page. */
  company: {
    site: string;
    guestRelations: string;
    privacyRequests: string;
    feedback: string;
    franchising: string | null;
    giftCards: string | null;
    facebook: string | null;
    instagram: string | null;
    twitter: string | null;
    youtube: string | null;
  };

  services: {
    map: Given<'mapboxAccessToken' | 'mapboxStyleUrl' | 'mapboxVersionUrlJs' | 'mapboxVersionUrlCss'> | null;
    cards: Given<'pciProxyJs' | 'pciProxyMerchantId'> | null;
    otherCards: Given<'oloCheckoutJs' | 'oloCheckoutBrandAccessId'> | null;
    botProtection: (Given<'cloudflareTurnstileSiteKey'> & Pick<Settings, 'challengeScriptUrl'>) | null;
    fraudProtection: Given<'kountDeviceIdUrl'> | null;
    remoteValues: (Given<'firebaseInitOptions'> & Pick<Settings, 'firebaseModulesUrl'>) | null;
    customerData: (Given<'mParticleKeyWeb'> & Pick<Settings, 'mParticleKey' | 'mParticleScriptUrl'>) | null;
    messages: Given<'brazeWebApiKey' | 'brazeBaseUrl'> | null;
    tagManager: (Given<'tagManagerIds'> & Pick<Settings, 'tagManagerScriptUrl'>) | null;
    survey: Given<'smgFeedbackUrl' | 'smgSubscriptionId'> | null;
    attribution: Given<'appsFlyerDevKey' | 'appsFlyerAppIds'> | null;
    appBanner: Given<'appsFlyerBannerKey'> | null;
    optionPictures: Given<'s3Bucket' | 's3CDNUrl'> | null;
  };

  /** Needed by the phone app alone. */
  phone: Given<'iosAppLink' | 'androidAppLink' | 'cognitoRedirectUri'> & Pick<Settings, 'merchantIdentifier'>;

  /** Needed by kiosks alone. */
  kiosk: Pick<Settings, 'apiBaseUrl' | 'kioskLocationId'>;

  /** Other tiers of the platform, which the hidden debug view can choose. */
  tiers: Record<'dev' | 'staging', ApiAddresses | null>;
}
