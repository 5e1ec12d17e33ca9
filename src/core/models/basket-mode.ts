/** How a basket is handed over, and when. */
export const BasketMode = {
  ASAP: 'asap',
  LATER: 'later',
  MODE_PICKUP: 'pickup',
  MODE_DISPATCH: 'dispatch',
  MODE_CURBSIDE: 'curbside',
  MODE_DELIVERY: 'delivery',
  MODE_DRIVE_THRU: 'drivethru',
} as const;
