import { BaseModel } from './base.model';

/** A reward as the rewards pages, the bag and analytics read it, whatever program it comes from. */
export abstract class LoyaltyReward extends BaseModel {
  abstract getId(): number | string;
  abstract getName(): string;
  abstract getDescription(): string | null | undefined;
  abstract getImageUri(): string | null | undefined;
  abstract getExpirationDate(): string | null | undefined;

  /** The description with line breaks as markup. */
  getDescriptionPretty(): string | null | undefined {
    return withMarkupBreaks(this.getDescription());
  }

  // The rest is so unless a program says otherwise.

  getTerms(): string | null | undefined {
    return null;
  }

  isRedeemable(): boolean {
    return true;
  }

  isApplied(): boolean | null {
    return null;
  }

  /** Spelled so by everybody who calls it. */
  getMemebershipId(): number | string | null {
    return null;
  }

  getReference(): string | null {
    return null;
  }

  getBarcode(): string | null {
    return null;
  }

  getRedeemedValue(): number | string | null {
    return null;
  }
}

/** A reward on sale for points, whatever program sells it. */
export interface LoyaltyStoreOffer {
  getPurchaseId(): string;
  getStoreId(): string | null;
  getStartDate(): string | null;
  getPrice(): number;
  getPriceName(): string;
  getName(): string | null;
  getDescription(): string | null | undefined;
  getDescriptionPretty(): string | null | undefined;
  getTerms(): string | null;
  getImageUri(): string | null | undefined;
}

export function withMarkupBreaks<T extends string | null | undefined>(text: T): string | T {
  return text ? text.replace(/\r\n|\r|\n/g, '<br />') : text;
}
