/** Event types of the loyalty history that are displayed differently. */
export enum LoyaltyTransactionType {
  REDEMPTION = 'Redemption',
  CHECKIN = 'Checkin',
  BONUS = 'Bonus',
}
