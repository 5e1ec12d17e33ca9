import { ModelData } from './base.model';
import { OfferMetadata } from './offer-metadata';
import { LoyaltyReward } from './reward';

/** A reward of the ordering platform that can be applied to a basket, or is applied already. */
export class OloReward extends LoyaltyReward {
  rewardid!: number;
  membershipid!: number;
  reference!: string;
  externalreference?: string;
  label!: string;
  description?: string | null;
  fineprint?: string | null;
  imageurl?: string | null;
  loyaltyProviderImageUrl?: string | null;
  expirationdate?: string | null;
  quantityavailable?: number;
  applied?: boolean;
  /** Metadata of the same reward from the loyalty program, added by the bag. */
  meta_data?: OfferMetadata | null;

  constructor(data?: ModelData<OloReward> | null) {
    super();
    this.initialize(data);
  }

  getName() {
    return this.label;
  }

  getDescription() {
    return this.description;
  }

  getImageUri() {
    return this.imageurl;
  }

  getExpirationDate() {
    return this.expirationdate;
  }

  override getTerms() {
    return this.fineprint;
  }

  override isApplied() {
    return this.applied ?? null;
  }

  getId() {
    return this.rewardid;
  }

  override getMemebershipId() {
    return this.membershipid;
  }

  override getReference() {
    return this.reference;
  }

  getMetaData() {
    return this.meta_data;
  }

  /** Copies the image and expiration date from the loyalty program's record of the same reward. */
  setLoyaltyData(reward: LoyaltyReward): void {
    this.imageurl = reward.getImageUri();
    this.expirationdate = reward.getExpirationDate();
  }
}
