/*
 * Gives SessionM's records the getters of the shared reward types, and builds the member from
 * either of two formats. Constructors convert nested records to their classes before `initialize`
 * takes them. `SessionMUser` accepts SessionM's own field names or, with `supportsAPIv5`, a
 * platform profile that `fromPlatformProfile` renames first. Keep `initialize` after `super()` in
 * the subclass: field defaults are set when `super()` returns and would overwrite data that was
 * filled in earlier.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { BaseModel, copyOf, ModelData, withModels } from './base.model';
import type { GorvelProfile } from './gorvel-profile.model';
import { LoyaltyReward, LoyaltyStoreOffer } from './reward';

class SessionMMedia extends BaseModel {
  uri?: string;

  constructor(data?: ModelData<SessionMMedia> | null) {
    super();
    this.initialize(data);
  }
}

export class SessionMUserOffer extends LoyaltyReward {
  id!: string;
  name!: string;
  description?: string | null;
  terms?: string | null;
  expiration_date?: string | null;
  is_redeemable!: boolean;
  barcode?: string | null;
  media?: SessionMMedia[];

  constructor(data?: ModelData<SessionMUserOffer> | null) {
    super();
    this.initialize(withModels(data, { media: SessionMMedia }));
  }

  getName() {
    return this.name;
  }

  getDescription() {
    return this.description;
  }

  getImageUri() {
    // The first entry serves as the picture. The result is `undefined` if the list is missing or
    // empty.
    return this.media?.[0]?.uri;
  }

  getExpirationDate() {
    return this.expiration_date;
  }

  override getTerms() {
    return this.terms;
  }

  override isRedeemable() {
    // Replaces the base default of `true`. A record without the flag gives `undefined`, which
    // counts as false in a condition.
    return this.is_redeemable;
  }

  getId() {
    return this.id;
  }

  override getBarcode() {
    // The base type allows `null` but not `undefined`, so a missing barcode becomes `null`. An
    // empty string stays as it is.
    return this.barcode ?? null;
  }
}

class SessionMOfferDetails extends BaseModel {
  title?: string;
  description?: string;
  terms?: string;
  media?: SessionMMedia[];
  reward_store_media?: SessionMMedia | null;

  constructor(data?: ModelData<SessionMOfferDetails> | null) {
    super();
    this.initialize(withModels(data, { media: SessionMMedia, reward_store_media: SessionMMedia }));
  }
}

/** An offer of the reward store, bought with points. */
export class SessionMRewardStoreOffer extends BaseModel implements LoyaltyStoreOffer {
  id!: string;
  reward_store_id!: string;
  start_date!: string;
  price!: number;
  offer_details?: SessionMOfferDetails | null;

  constructor(data?: ModelData<SessionMRewardStoreOffer> | null) {
    super();
    this.initialize(withModels(data, { offer_details: SessionMOfferDetails }));
  }

  getPurchaseId() {
    return this.id;
  }

  getStoreId() {
    return this.reward_store_id;
  }

  getStartDate() {
    return this.start_date;
  }

  getPrice() {
    return this.price;
  }

  getPriceName() {
    // The number alone, without a unit: a price of 500 gives "500".
    return String(this.price);
  }

  getName() {
    // The texts are in the nested details, which can be `null` or missing; both cases give `null`
    // here, as in the description and the terms.
    return this.offer_details?.title ?? null;
  }

  getDescription() {
    return this.offer_details?.description ?? null;
  }

  getDescriptionPretty() {
    // Returns the text unchanged: unlike in `LoyaltyReward`, line breaks don't become markup.
    return this.getDescription();
  }

  getTerms() {
    return this.offer_details?.terms ?? null;
  }

  getImageUri() {
    return this.offer_details?.media?.[0]?.uri;
  }
}

/** The member's preferences and other data, a record inside `SessionMUser`. */
export class SessionMProfile extends BaseModel {
  loyalty_opt_in = true;
  sms_opt_in?: boolean;
  email_opt_in?: boolean;
  birthday?: string;
  phone_number?: string;
  favorite_location_1?: string;
  accepted_terms?: boolean;

  constructor(data?: ModelData<SessionMProfile> | null) {
    super();
    const record = copyOf<SessionMProfile & { favorite_location_restaurant: string }>(data);
    // The restaurant field wins unless it is empty or missing. With "" there and "12" in
    // `favorite_location_1`, "12" stays; with "7" there, the result is "7".
    record.favorite_location_1 = record.favorite_location_restaurant || record.favorite_location_1;
    this.initialize(record);
  }
}

interface SessionMTierLevel {
  tier_overview?: Record<string, unknown>;
  next_tier_overview?: Record<string, unknown>;
}

interface SessionMTierDetails {
  point_account_balances?: { details?: Record<string, unknown>[]; summary?: Record<string, unknown> };
  tier_levels?: SessionMTierLevel[];
}

export class SessionMUser extends BaseModel {
  account_status: string | null = null;
  created_at: string | null = null;
  email: string | null = null;
  first_name: string | null = null;
  id: string | null = null;
  last_name: string | null = null;
  profile_photo_url: string | null = null;
  referrer_code: string | null = null;
  registered_at: string | null = null;
  tier_ends_value: number | null = null;
  tier: string | null = null;
  next_tier_points: number | null = null;
  updated_at: string | null = null;
  zip: string | null = null;
  password: string | null = null;
  dob: string | null = null;
  /** A list if sent by the loyalty program, a string if sent by the platform. */
  phone_numbers: { phone_number?: string }[] | string | null = null;
  external_id: string | null = null;
  activated = false;
  opted_in = false;
  suspended = false;
  test_account = false;
  available_points = 0;
  test_points = 0;
  unclaimed_achievement_count = 0;
  /**
   * Created anew for each user, so two users don't share a profile. A user without data thus has
   * `loyalty_opt_in` set to true.
   */
  user_profile: SessionMProfile | null = new SessionMProfile();
  tier_levels?: SessionMTierLevel[];
  tier_details?: SessionMTierDetails;

  constructor(data?: ModelData<SessionMUser> | null) {
    super();
    // Without data the defaults above remain, and neither format has to be recognized.
    if (!data) return;
    // A `SessionMUser` already has SessionM's field names. Renaming it again would look for
    // `firstName`, find nothing and lose `first_name`.
    const isPlatformProfile = CoreEnvironment.supportsAPIv5 && !(data instanceof SessionMUser);
    this.initialize(
      isPlatformProfile ? fromPlatformProfile(copyOf(data)) : withModels(data, { user_profile: SessionMProfile }),
    );
  }
}

type PlatformProfile = Partial<GorvelProfile> & { smsOptin?: boolean; favoriteLocation1?: string };

/**
 * Renames the platform's fields. The phone number goes to two places, `phone_numbers` (here a
 * string) and the nested profile, and so does the birthday. The loyalty opt-in is always true,
 * whatever the profile contains. Points and tiers aren't passed on.
 */
function fromPlatformProfile(profile: PlatformProfile): ModelData<SessionMUser> {
  return {
    id: profile.loyaltyId,
    email: profile.email,
    first_name: profile.firstName,
    last_name: profile.lastName,
    dob: profile.birthday,
    phone_numbers: profile.phone,
    user_profile: new SessionMProfile({
      sms_opt_in: profile.smsOptin,
      email_opt_in: profile.emailOptIn,
      birthday: profile.birthday,
      phone_number: profile.phone,
      favorite_location_1: profile.favoriteLocation1,
      accepted_terms: profile.termsAndConditions as boolean,
      loyalty_opt_in: true,
    }),
  };
}
