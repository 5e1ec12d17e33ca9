/** Event types of the loyalty history that the app distinguishes. */
export enum LoyaltyTransactionType {
  REDEMPTION = 'Redemption',
  CHECKIN = 'Checkin',
  BONUS = 'Bonus',
}
