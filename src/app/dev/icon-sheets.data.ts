/** Icons of the sprite: by size, for social networks, and others. */
export const ICON_SHEETS = [
  {
    title: '16x16 Icons',
    icons:
      'dropdown-down-16 dropdown-up-16 calendar-16 search-16 location-16 delivery-16 pickup-16 drive-thru-16 info-16 ' +
      'checkbox-disabled-16 checkbox-default-16 checkbox-active-16',
  },
  {
    title: '24x24 Icons',
    icons:
      'arrow-back-24 arrow-forward-24 menu-24 user-24 bag-24 checkbox-default-24 checkbox-active-24 plus-24 minus-24 ' +
      'checkbox-disabled-24 favorite-default-24 favorite-active-24 radio-default-24 radio-active-24 location-arrow-24 ' +
      'close-24 location-24',
  },
  {
    title: '32x32 Icons',
    icons: 'home-32 earn-32 order-32 location-32 account-32 favorite-32 favorite-filled-32 payments-32',
  },
  { title: '40x40 Icons', icons: 'location-filled-40' },
  { title: '60x60 Icons', icons: 'location-60 pickup-60 notifications-60' },
  { title: 'Social Icons', icons: 'facebook-24 instagram-24 pinterest-24 twitter-24' },
  {
    title: 'More Icons',
    icons:
      'close-16 plus-16 minus-16 clock-16 alert-16 check-24 chevron-right-24 arrow-down-24 clock-24 edit-24 trash-24 ' +
      'list-24 map-24 phone-24 receipt-24 sign-out-24 store-24 curbside-24 delivery-24 warning-24 code-32 email-32 ' +
      'eye-32 eye-off-32 giftcard-32 lock cancel-circled star-flat star-yellow star-yellow-border three-stars leaf ' +
      'google apple social-youtube visa-24 mastercard-24 amex-24 discover-24',
  },
].map(({ title, icons }) => ({ title, icons: icons.split(' ') }));
