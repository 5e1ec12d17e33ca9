/** A tab with the rewards of one price, or with the member's offers. */
export interface RewardGroup<R> {
  selected: boolean;
  /** The price in Zivar, or "Offers". */
  header: string;
  associatedRewards: R[];
}

export const OFFERS_TAB = 'Offers';
