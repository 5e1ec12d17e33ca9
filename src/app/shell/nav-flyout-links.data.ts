/** A member's links in the drawer, in order. Those with `isForPilot` need the rewards program. */
export const ACCOUNT_LINKS = [
  { label: 'Account Details', route: '/account/settings', icon: 'user-24', isForPilot: false },
  { label: 'Recent and Favorite Orders', route: '/order/recent', icon: 'clock-24', isForPilot: false },
  { label: 'Perkwell Dashboard', route: '/rewards', icon: 'earn-32', isForPilot: true },
  { label: 'Add Promo Code', route: '/rewards/submit-code', icon: 'code-32', isForPilot: true },
  { label: 'Submit Receipt for Zivar', route: '/rewards/submit-receipt', icon: 'receipt-24', isForPilot: true },
  { label: 'Rewards History', route: '/rewards/history', icon: 'list-24', isForPilot: true },
  { label: 'About Perkwell', route: '/rewards/program-details', icon: 'info-16', isForPilot: true },
];
