import { Settings } from '../../core/settings/settings';
import type { Tenant } from './brands.data';

/** Settings that must have a value. */
type WithValues<Key extends keyof Settings> = { [Name in Key]-?: NonNullable<Settings[Name]> };

/** The URLs of one tier of the platform. The phone app may have a different one. */
export type ApiAddresses = WithValues<'apiBaseUrl' | 'mobileApiBaseUrl'>;

/**
 * The settings that depend on where the app runs: `local.ts` is for developers and tests, `deployment.ts` for real
 * guests, with comments. `null` leaves a service out. Other settings for web, phone or kiosk are in `target.*.ts`.
 */
export interface Hosting {
  platform: WithValues<
    'envName' | 'apiBaseUrl' | 'gorvelCMSClient' | 'oauthProvider' | 'globalMenuId' | 'hiddenLocationExtRefs'
  > & { apiClientId: Tenant };

  /** The company's other web sites. `company-pages.ts` has the path of each page. */
  company: {
    site: string;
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
    map: WithValues<'mapboxAccessToken' | 'mapboxStyleUrl' | 'mapboxVersionUrlJs' | 'mapboxVersionUrlCss'> | null;
    cards: WithValues<'pciProxyJs' | 'pciProxyMerchantId'> | null;
    otherCards: WithValues<'oloCheckoutJs' | 'oloCheckoutBrandAccessId'> | null;
    botProtection: (WithValues<'cloudflareTurnstileSiteKey'> & Pick<Settings, 'challengeScriptUrl'>) | null;
    remoteValues: (WithValues<'firebaseInitOptions'> & Pick<Settings, 'firebaseModulesUrl'>) | null;
    customerData: (WithValues<'mParticleKeyWeb'> & Pick<Settings, 'mParticleKey' | 'mParticleScriptUrl'>) | null;
    messages: WithValues<'brazeWebApiKey' | 'brazeBaseUrl'> | null;
    tagManager: (WithValues<'tagManagerIds'> & Pick<Settings, 'tagManagerScriptUrl'>) | null;
    survey: WithValues<'smgFeedbackUrl' | 'smgSubscriptionId'> | null;
    attribution: WithValues<'appsFlyerDevKey' | 'appsFlyerAppIds'> | null;
    appBanner: WithValues<'appsFlyerBannerKey'> | null;
    optionPictures: WithValues<'s3Bucket' | 's3CDNUrl'> | null;
  };

  /** Only for the phone app. */
  phone: WithValues<'iosAppLink' | 'androidAppLink' | 'cognitoRedirectUri'> & Pick<Settings, 'merchantIdentifier'>;

  /** Only for kiosks. */
  kiosk: Pick<Settings, 'apiBaseUrl' | 'kioskLocationId'>;

  /** Other tiers of the platform, which the hidden debug view can choose. */
  tiers: Record<'dev' | 'staging', ApiAddresses | null>;
}
