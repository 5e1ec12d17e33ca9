import { Settings } from '../../core/settings/settings';
import type { Tenant } from './brands.data';

/** These settings, each with a value. */
type WithValues<Key extends keyof Settings> = { [Name in Key]-?: NonNullable<Settings[Name]> };

/** Where one tier of the platform answers; the phone app may have an address of its own. */
export type ApiAddresses = WithValues<'apiBaseUrl' | 'mobileApiBaseUrl'>;

/**
 * Where the app runs: `local.ts` is a developer's machine and every test, `deployment.ts` the real thing, with a word on each
 * line. All of it is needed, but for what can be null: that is left out then. What an app for the web, a phone or a kiosk is
 * like stands in `target.*.ts` instead.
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

  /** Needed by the phone app alone. */
  phone: WithValues<'iosAppLink' | 'androidAppLink' | 'cognitoRedirectUri'> & Pick<Settings, 'merchantIdentifier'>;

  /** Needed by kiosks alone. */
  kiosk: Pick<Settings, 'apiBaseUrl' | 'kioskLocationId'>;

  /** Other tiers of the platform, which the hidden debug view can choose. */
  tiers: Record<'dev' | 'staging', ApiAddresses | null>;
}
