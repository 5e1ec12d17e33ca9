/** Words by which the alert dialog knows what it tells, and dresses itself up: who opens it takes them from here. */
export const ALERT_WORDS = {
  barcodeRedeemed: 'Barcode Successfully Redeemed',
  offerSuccess: 'Success!',
  offerFailure: "Shoot... That didn't work",
  offerSelection: 'Great Choice!',
  accountCreated: 'Account Created',
  accountMigrated: 'Account Migrated With Rewards',
};
