/** Kinds of events in the loyalty history that are shown in a way of their own. */
export enum LoyaltyTransactionType {
  REDEMPTION = 'Redemption',
  CHECKIN = 'Checkin',
  BONUS = 'Bonus',
}
