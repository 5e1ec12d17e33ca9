import { BaseModel } from './base.model';

/** The common interface to rewards of all loyalty programs. */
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

  // Defaults, which a program can override.

  getTerms(): string | null | undefined {
    return null;
  }

  isRedeemable(): boolean {
    return true;
  }

  isApplied(): boolean | null {
    return null;
  }

  /** The misspelling is used by all callers. */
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

/** A reward of any program that is bought with points. */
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
