/*
 * Builds a member's profile in the platform's naming from either a platform record or a
 * LoyaltyContactProfile. The constructor first converts the nested login token and, in the mobile
 * app, the push tokens. It then takes the remaining fields from the record, or from
 * fromContactProfile, and lays the converted parts over them.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { AuthToken } from './auth-token.model';
import { BaseModel, ModelData, withModels } from './base.model';
import { PushTokens } from './device-settings.model';
import { LoyaltyContactProfile } from './loyalty-contact-profile.model';

/**
 * The names under which a record can carry push tokens. One filled field among them is enough to
 * create PushTokens.
 */
const PUSH_TOKEN_FIELDS = [
  'pushAccount',
  'pushTokens',
  'gcm_token',
  'gcmToken',
  'apnToken',
  'apn_token',
  'fcmToken',
] as const;
type PushTokenFields = Record<(typeof PUSH_TOKEN_FIELDS)[number], unknown>;

/**
 * A member's profile with the platform's field names. It contains only given fields, so it can be the body of an
 * update.
 */
export class GorvelProfile extends BaseModel {
  authToken?: AuthToken;
  pushTokens?: PushTokens;
  firstName?: string;
  lastName?: string;
  email?: string;
  phone?: string | null;
  zipCode?: string | null;
  birthday?: string | null;
  anniversary?: string | null;
  pushOptIn?: boolean;
  emailOptIn?: boolean;
  smsOptIn?: boolean;
  marketingSms?: boolean;
  /** Sent to accept the terms. The response has `termsAcceptDate` instead. */
  termsAndConditions?: boolean | string;
  termsAcceptDate?: string | null;
  favouriteLocationIds?: string;
  favouriteLocationExtrefs?: string;
  loyaltyId?: string;
  /** The code that the restaurant's till (cash register) scans. */
  qrCode?: string;
  referralCode?: string;
  referralPath?: string;
  mfaDeliveryPreference?: string;
  mfaOptIn?: boolean;

  constructor(data?: ModelData<GorvelProfile & PushTokenFields> | LoyaltyContactProfile | null) {
    super();
    // Without data no field is set, so nothing is sent by accident in an update.
    if (!data) return;
    const record = withModels<Partial<GorvelProfile & PushTokenFields>>(data, { authToken: AuthToken });
    const parts: Partial<GorvelProfile> = {};
    if (record.authToken) parts.authToken = record.authToken;
    if (CoreEnvironment.isMobileApp && PUSH_TOKEN_FIELDS.some((field) => record[field])) {
      // A nested object is preferred, pushTokens before pushAccount. If both are missing, the
      // tokens lie directly in the record, which is then passed whole.
      parts.pushTokens = new PushTokens((record.pushTokens || record.pushAccount || record) as Partial<PushTokens>);
    }
    // The parts come last, so that the models replace the raw values of the same name.
    this.initialize({ ...(data instanceof LoyaltyContactProfile ? fromContactProfile(data) : record), ...parts });
  }
}

function fromContactProfile(contact: LoyaltyContactProfile): Partial<GorvelProfile> {
  const { favourite_location_ids: locations } = contact;
  // JSON omits undefined but sends null. Names and email are therefore left out when null, while a
  // null phone, zip code, birthday or anniversary stays in the body. One SMS consent fills both
  // smsOptIn and marketingSms.
  return {
    firstName: contact.firstname ?? undefined,
    lastName: contact.lastname ?? undefined,
    email: contact.emailaddress ?? undefined,
    phone: contact.contactnumber,
    zipCode: contact.zip,
    birthday: contact.birthday,
    anniversary: contact.anniversary,
    pushOptIn: contact.marketing_pn_subscription,
    emailOptIn: contact.marketing_email_subscription,
    smsOptIn: contact.marketingsms,
    marketingSms: contact.marketingsms,
    termsAndConditions: contact.terms_accept_date,
    favouriteLocationIds: locations,
    favouriteLocationExtrefs: contact.favouriteLocationExtrefs || locations || contact.favouriteLocationIds,
    mfaDeliveryPreference: contact.mfaDeliveryPreference,
    mfaOptIn: contact.mfaOptIn,
  };
}
