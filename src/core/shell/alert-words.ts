/** Texts by which a brand's alert dialog chooses a special design. Use them when you open such an alert. */
export const STYLED_ALERT_TITLES = {
  barcodeRedeemed: 'Barcode Successfully Redeemed',
  offerSuccess: 'Success!',
  offerFailure: "Shoot... That didn't work",
  offerSelection: 'Great Choice!',
  accountCreated: 'Account Created',
  accountMigrated: 'Account Migrated With Rewards',
};
