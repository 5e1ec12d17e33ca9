/*
 * Brings member records of several sources to the contact field names of the ordering API. The
 * constructor sends its data through contactFields, which picks a conversion by the class of the
 * record. Plain objects and Cognito users mostly have matching names already and need just small
 * corrections.
 */
import { BaseModel, copyOf, ModelData } from './base.model';
import { CognitoUser } from './credential.model';
import { PunchhUser } from './punchh.model';
import { SessionMUser } from './sessionm.model';

type MemberRecord = PunchhUser | SessionMUser | CognitoUser;

/** A member's profile with the contact fields of the ordering API. */
export class LoyaltyContactProfile extends BaseModel {
  /**
   * The fields up to accepted_terms start as null; the optional ones after them start without a
   * value.
   */
  contactnumber: string | null = null;
  emailaddress: string | null = null;
  firstname: string | null = null;
  lastname: string | null = null;
  zip: string | null = null;
  birthday: string | null = null;
  favorite_location_1: string | null = null;
  accepted_terms: boolean | null = null;
  anniversary?: string | null;
  opted_in?: boolean;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  marketingsms?: boolean;
  terms_accept_date?: string | boolean;
  favourite_location_ids?: string;
  favouriteLocationIds?: string;
  favouriteLocationExtrefs?: string;
  apn_token?: string | null;
  gcm_token?: string | null;
  gcm_token_readability?: boolean;
  profile_field_answers?: unknown;
  mfaDeliveryPreference?: string;
  mfaOptIn?: boolean;

  constructor(data?: ModelData<LoyaltyContactProfile> | MemberRecord | null) {
    super();
    this.initialize(contactFields(data));
  }
}

function contactFields(data?: object | null): object {
  // The class decides, not the content. A plain object with SessionM or Punchh field names would
  // not be translated, so wrap it in its model first.
  if (data instanceof SessionMUser) return fromSessionM(data);
  if (data instanceof PunchhUser) return fromPunchh(data);
  const record = copyOf<LoyaltyContactProfile & { contactdetails: string }>(data);
  // A filled contactdetails takes precedence over contactnumber; an empty one leaves it alone.
  if (record.contactdetails) record.contactnumber = record.contactdetails;
  // Cognito users have zipcode, which is named zip here.
  if (data instanceof CognitoUser) record.zip = data.zipcode;
  return record;
}

function fromSessionM(user: SessionMUser): ModelData<LoyaltyContactProfile> {
  // The profile may be absent, which leaves its fields undefined. Of several phone numbers the
  // first is used; no list, an empty list or an empty number gives null.
  const { phone_numbers: phones, user_profile: profile } = user;
  return {
    firstname: user.first_name,
    lastname: user.last_name,
    emailaddress: user.email,
    zip: user.zip,
    birthday: profile?.birthday,
    opted_in: user.opted_in,
    favorite_location_1: profile?.favorite_location_1,
    accepted_terms: profile?.accepted_terms,
    contactnumber: (Array.isArray(phones) && phones[0]?.phone_number) || null,
  };
}

/**
 * Mostly renames, such as zip_code to zip, phone to contactnumber and terms_and_conditions to
 * accepted_terms.
 */
function fromPunchh(user: PunchhUser): ModelData<LoyaltyContactProfile> {
  return {
    firstname: user.first_name,
    lastname: user.last_name,
    emailaddress: user.email,
    zip: user.zip_code,
    birthday: user.birthday,
    contactnumber: user.phone,
    marketing_email_subscription: user.marketing_email_subscription,
    marketing_pn_subscription: user.marketing_pn_subscription,
    accepted_terms: user.terms_and_conditions,
    favourite_location_ids: user.favourite_location_ids,
    apn_token: user.apn_token,
    gcm_token: user.gcm_token,
    gcm_token_readability: user.gcm_token_readability,
    anniversary: user.anniversary,
    profile_field_answers: user.profile_field_answers,
  };
}
