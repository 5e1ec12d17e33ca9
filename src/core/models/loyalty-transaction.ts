/** Some event types of the loyalty history. */
export enum LoyaltyTransactionType {
  REDEMPTION = 'Redemption',
  CHECKIN = 'Checkin',
  BONUS = 'Bonus',
}
