import { BaseModel, ModelData } from './base.model';

/** Prompts shown on this device, and the guest's choices. */
export class MobileAppSettings extends BaseModel {
  hasBeenPromptedEnablePush = false;
  enablePushNotifications = false;
  enableLocationServices = false;
  /** The misspelling is in stored data. */
  hasBeenPromtedEnableLocation = false;
  onboardingComplete = false;
  saidNotToRemindAboutAppTracking = false;
  saidDoNotAskAboutReview = false;
  /** ISO time of the last recorded review request. */
  lastAppReview: string | null = null;
  /** Identify the device to the loyalty program. */
  punchhDeviceId?: string;
  punchhUserAgent?: string;

  constructor(data?: ModelData<MobileAppSettings> | null) {
    super();
    this.initialize(data);
  }
}

type PushTokenData = Record<string, string | boolean | null | undefined>;

/** The device's push tokens. Their field names vary. */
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
