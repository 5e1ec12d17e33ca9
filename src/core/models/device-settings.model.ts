import { BaseModel, ModelData } from './base.model';

/** What this device was asked and what its owner chose. */
export class MobileAppSettings extends BaseModel {
  hasBeenPromptedEnablePush = false;
  enablePushNotifications = false;
  enableLocationServices = false;
  /** Spelled so in stored entries. */
  hasBeenPromtedEnableLocation = false;
  onboardingComplete = false;
  saidNotToRemindAboutAppTracking = false;
  saidDoNotAskAboutReview = false;
  /** ISO text of the last review request that went through. */
  lastAppReview: string | null = null;
  /** What the loyalty program knows the device by. */
  punchhDeviceId?: string;
  punchhUserAgent?: string;

  constructor(data?: ModelData<MobileAppSettings> | null) {
    super();
    this.initialize(data);
  }
}

type PushTokenData = Record<string, string | boolean | null | undefined>;

/** The device's push addresses, under whatever names they come. */
export class PushTokens {
  gcmToken?: string | null;
  gcmTokenReadability?: boolean;
  apnToken?: string | null;
  fcmToken?: string | null;
  appIdentifier?: string;

  constructor(data?: Partial<PushTokens> | PushTokenData | null) {
    if (!data) {
      this.gcmTokenReadability = true;
      return;
    }
    const sent = data as PushTokenData;
    const account = sent['accountCode'];
    this.gcmToken = (sent['gcm_token'] || sent['gcmToken'] || account) as string;
    this.gcmTokenReadability = (sent['gcm_token_readability'] ?? sent['gcmTokenReadability']) as boolean | undefined;
    this.apnToken = (sent['apn_token'] || sent['apnToken'] || account) as string;
    this.fcmToken = (sent['fcm_token'] || sent['fcmToken'] || account) as string;
    this.appIdentifier = sent['appIdentifier'] as string | undefined;
  }
}
