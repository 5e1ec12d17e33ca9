/** What the rewards pages, the bag and analytics ask of a reward, whatever program it comes from. */
export interface LoyaltyReward {
  getName(): string;
  getDescription(): string | null | undefined;
  /** The description with line breaks as markup. */
  getDescriptionPretty(): string | null | undefined;
  getImageUri(): string | null | undefined;
  getExpirationDate(): string | null | undefined;
  getTerms(): string | null | undefined;
  isRedeemable(): boolean;
  isApplied(): boolean | null;
  getId(): number | string;
  /** Spelled so by everybody who calls it. */
  getMemebershipId(): number | string | null;
  getReference(): string | null;
  getBarcode(): string | null;
  getRedeemedValue(): number | string | null;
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
