/*
 * Turns records of the loyalty program into objects with common getters for names, images, codes
 * and prices. Nested records are wrapped in their own classes before `initialize` receives them: a
 * user holds a balance, which holds redemptions and rewards. The user also accepts the platform's
 * camelCase profile, which is first mapped to the program's field names. History events clean
 * their texts and parse their dates once, when created from raw data, and derive the points text
 * on each read.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { dayjs, type Dayjs } from '../util/date';
import { BaseModel, copyOf, ModelData, withModels } from './base.model';
import type { GorvelProfile } from './gorvel-profile.model';
import { LoyaltyTransactionType } from './loyalty-transaction';
import { LoyaltyReward, LoyaltyStoreOffer, withMarkupBreaks } from './reward';

/** A code that redeems a reward at the restaurant's till (cash register). */
export class PunchhRedemption extends LoyaltyReward {
  redemption_tracking_code!: string;
  redeemable_id!: number;
  redeemable_name!: string;
  redeemable_description?: string | null;
  redemption_image_url?: string | null;
  created_at?: string;
  expiring_at?: string | null;
  redeemed_value?: number | string | null;

  constructor(data?: ModelData<PunchhRedemption> | null) {
    super();
    this.initialize(data);
  }

  getName() {
    return this.redeemable_name;
  }

  getDescription() {
    return this.redeemable_description;
  }

  getImageUri() {
    return this.redemption_image_url;
  }

  getExpirationDate() {
    return this.expiring_at;
  }

  getId() {
    return this.redemption_tracking_code;
  }

  override getReference() {
    return String(this.redeemable_id);
  }

  override getBarcode() {
    return this.redemption_tracking_code;
  }

  override getRedeemedValue() {
    // `??` keeps a value of 0 or an empty text; only a missing value becomes null.
    return this.redeemed_value ?? null;
  }
}

/** An offer in the member's wallet. */
export class PunchhReward extends LoyaltyReward {
  reward_id!: number;
  redeemable_id?: number;
  name!: string;
  description?: string | null;
  reward_image_url?: string | null;
  expiring_at?: string | null;
  expiring_at_tz?: string | null;
  redemption_tracking_code?: string | null;
  /** The code that the member holds for this offer, if any. */
  redemption_details?: PunchhRedemption | null;
  /** JSON text with the offer's key and keyword. */
  meta_data?: string | null;

  constructor(data?: ModelData<PunchhReward> | null) {
    super();
    this.initialize(withModels(data, { redemption_details: PunchhRedemption }));
  }

  getName() {
    return this.name;
  }

  getDescription() {
    return this.description;
  }

  getImageUri() {
    return this.reward_image_url;
  }

  getExpirationDate() {
    return this.expiring_at;
  }

  getId() {
    return this.reward_id;
  }

  override getBarcode() {
    // An empty code also becomes null. The code in `redemption_details` isn't used here, so a
    // reward with details but without a tracking code of its own has no barcode.
    return this.redemption_tracking_code || null;
  }
}

/** Shared by all rewards that the program exchanges for a code. A purchase distinguishes them by class. */
export abstract class PunchhStoreOffer extends BaseModel implements LoyaltyStoreOffer {
  redeemable_id!: number;
  name!: string;
  description?: string | null;
  redeemable_image_url?: string | null;
  points_required_to_redeem?: number | null;
  /** JSON text with the keyword that names the reward in links. */
  meta_data?: string | null;

  getPurchaseId() {
    // For a `PunchhWalletRedeemable` this is the text of a `reward_id`, so equal texts can stand
    // for different things. A caller needs the class as well to tell them apart.
    return String(this.redeemable_id);
  }

  getStoreId() {
    // The class has no field for a store, a start date or terms, so those getters answer null.
    return null;
  }

  getStartDate() {
    return null;
  }

  getPrice() {
    return this.points_required_to_redeem ?? 0;
  }

  getPriceName() {
    return `${this.points_required_to_redeem} Zivar`;
  }

  getName() {
    return this.name;
  }

  getDescription() {
    return this.description;
  }

  getDescriptionPretty() {
    return withMarkupBreaks(this.description);
  }

  getTerms() {
    return null;
  }

  getImageUri() {
    return this.redeemable_image_url;
  }
}

/** A reward that is bought with points. */
export class PunchhRedeemable extends PunchhStoreOffer {
  /** Distinguishes this class from `PunchhWalletRedeemable` for the compiler. */
  declare readonly kind?: 'redeemable';

  constructor(data?: ModelData<PunchhRedeemable> | null) {
    super();
    this.initialize(data);
  }
}

/** An offer of the wallet that is redeemed like a purchase. Its `redeemable_id` is the offer's `reward_id`. */
export class PunchhWalletRedeemable extends PunchhStoreOffer {
  /**
   * The two offer classes have the same members, so without different `kind` types the compiler
   * would accept one in place of the other. `declare` creates no property at run time, so code
   * that runs must use `instanceof` instead of reading `kind`.
   */
  declare readonly kind?: 'wallet';

  constructor(data?: ModelData<PunchhWalletRedeemable> | null) {
    super();
    this.initialize(data);
  }
}

interface PunchhAccountBalance {
  redeemable_points?: number;
  lifetime_points?: number;
  [key: string]: unknown;
}

export class PunchhBalance extends BaseModel {
  account_balance?: PunchhAccountBalance;
  active_redemptions: PunchhRedemption[] = [];
  rewards: PunchhReward[] = [];

  constructor(data?: ModelData<PunchhBalance> | null) {
    super();
    // Must run after `super()`, because the field initializers run when `super()` returns. Data
    // set earlier would be replaced by the empty lists.
    this.initialize(withModels(data, { active_redemptions: PunchhRedemption, rewards: PunchhReward }));
  }
}

/** The loyalty member, with the field names of the loyalty program. */
export class PunchhUser extends BaseModel {
  first_name?: string;
  last_name?: string;
  email?: string;
  communicable_email?: string;
  phone?: string | null;
  zip_code?: string | null;
  birthday?: string | null;
  anniversary?: string | null;
  marketing_email_subscription?: boolean;
  marketing_pn_subscription?: boolean;
  terms_and_conditions?: boolean;
  /** The code that the restaurant's till (cash register) scans. */
  user_as_qrcode?: string;
  referral_code?: string;
  referral_path?: string;
  favourite_location_ids?: string;
  favourite_store_numbers?: string;
  profile_field_answers?: unknown;
  user_relations?: Record<string, unknown>[];
  apn_token?: string | null;
  gcm_token?: string | null;
  gcm_token_readability?: boolean;
  balance?: PunchhBalance | null;

  constructor(data?: ModelData<PunchhUser> | null) {
    super();
    const record = withModels<PlatformProfile>(data, { balance: PunchhBalance });
    // `firstName` marks the platform's format. A record with `first_name`, such as a copy of a
    // `PunchhUser`, is passed on without mapping, which would otherwise lose its values.
    const isPlatformProfile = CoreEnvironment.supportsAPIv5 && record.firstName;
    this.initialize(isPlatformProfile ? fromPlatformProfile(record) : record);
  }
}

type PlatformProfile = Partial<GorvelProfile> & {
  favouriteStoreNumbers?: string;
  profileFieldAnswers?: unknown;
  userRelations?: Record<string, unknown>[];
};

/**
 * Only the fields listed here reach the user, so a new platform field needs its own line. One
 * address fills both email fields, and an empty `favouriteLocationIds` falls back to
 * `favouriteLocationExtrefs`.
 */
function fromPlatformProfile(profile: PlatformProfile): ModelData<PunchhUser> {
  return {
    first_name: profile.firstName,
    last_name: profile.lastName,
    email: profile.email,
    communicable_email: profile.email,
    phone: profile.phone,
    zip_code: profile.zipCode,
    birthday: profile.birthday,
    anniversary: profile.anniversary,
    marketing_email_subscription: profile.emailOptIn,
    marketing_pn_subscription: profile.pushOptIn,
    // The platform returns only the date of acceptance.
    terms_and_conditions: !!(profile.termsAndConditions || profile.termsAcceptDate),
    user_as_qrcode: profile.qrCode,
    referral_code: profile.referralCode,
    referral_path: profile.referralPath,
    favourite_location_ids: profile.favouriteLocationIds || profile.favouriteLocationExtrefs,
    favourite_store_numbers: profile.favouriteStoreNumbers,
    profile_field_answers: profile.profileFieldAnswers,
    user_relations: profile.userRelations,
  };
}

export class PunchhChallenge extends BaseModel {
  id: number | null = null;
  challenge_id: number | null = null;
  name: string | null = null;
  description: string | null = null;
  challenge_type: string | null = null;
  challenge_status: string | null = null;
  challenge_reach: string | null = null;
  start_date: string | null = null;
  end_date: string | null = null;
  image_url: string | null = null;
  icon: string | null = null;
  icon_url: string | null = null;
  icon_completed: string | null = null;
  icon_completed_url: string | null = null;
  tasks: unknown = null;
  progress: unknown = null;
  past_completions: unknown = null;
  gift_reason: string | null = null;
  occurrence: unknown = null;
  miscellaneous: unknown = null;

  constructor(data?: ModelData<PunchhChallenge> | null) {
    super();
    this.initialize(data);
  }

  getId() {
    // Falls back if `id` is null or 0: with `id` null and `challenge_id` 7, the result is 7.
    return this.id || this.challenge_id;
  }

  getImageUri() {
    return this.image_url;
  }

  getExpirationDate() {
    return this.end_date;
  }

  getName() {
    return this.name;
  }

  getDescription() {
    return this.description;
  }

  getType() {
    return this.challenge_type;
  }
}

export class PunchhHistoryEvent extends BaseModel {
  event_title = '';
  event_type = '';
  event_value = '';
  description = '';
  date?: Dayjs | null;
  event_expiry?: Dayjs | null;
  expired?: boolean;

  constructor(data?: ModelData<PunchhHistoryEvent> | null) {
    super();
    // Don't clean a copy again, because that would remove another "punches" from its texts.
    this.initialize(data instanceof PunchhHistoryEvent ? data : cleaned(copyOf(data)));
  }

  /** The change of the balance as text; negative or empty for a redemption. */
  get event_value_points(): string {
    return this.event_type === LoyaltyTransactionType.REDEMPTION ? this.formatRedemptionPoints() : this.event_value;
  }

  formatRedemptionPoints(): string {
    // Removes round and curly brackets, so "(30)" becomes "30" and then "-30". An empty text, "0"
    // and "Item" contain no amount to subtract, so they give an empty text instead of a lone minus
    // sign or "-0".
    const points = this.event_value.replace(/[{}()]/g, '');
    return ['', '0', 'Item'].includes(points) ? '' : `-${points}`;
  }
}

/**
 * Changes the record in place, which is why the constructor passes a copy.
 */
function cleaned(record: Record<string, unknown>): Record<string, unknown> {
  for (const key of ['event_title', 'event_value', 'description']) {
    // Null becomes an empty text and a number becomes text, which the `replace` on `event_value`
    // at the end relies on. Without the g flag only the first match goes: "10 Punches earned,
    // punches!" becomes "10  earned, punches!", with two spaces left.
    record[key] = String(record[key] ?? '').replace(/punches/i, '');
  }
  for (const key of ['date', 'event_expiry']) {
    const time = record[key];
    // Empty values and existing Dayjs objects stay as they are. Text that can't be parsed gives a
    // Dayjs whose `isValid()` is false, not an error.
    if (time && !dayjs.isDayjs(time)) record[key] = dayjs(time as string);
  }
  const { event_type, event_value } = record as Partial<PunchhHistoryEvent>;
  // Removes a zero amount but leaves "(10)", which doesn't contain the text "(0)".
  return { ...record, event_type: event_type ?? '', event_value: event_value!.replace('(0)', '') };
}
