/** How the food gets to the guest, in the platform's words. */
export type HandoffMode = 'pickup' | 'curbside' | 'drivethru' | 'dinein' | 'delivery' | 'dispatch';

/** The ways in which the guest comes for her food. The first that is open takes the place of a closed one. */
export const PICKUP_MODES: HandoffMode[] = ['pickup', 'curbside', 'drivethru'];

/** When it is wanted: at once, at a time that the guest has chosen, or once she says so. */
export type TimeMode = 'asap' | 'advance' | 'later' | 'manualfire';

/** For other brands: the words of both, under older names. */
export const BasketMode = {
  ASAP: 'asap',
  LATER: 'later',
  MODE_PICKUP: 'pickup',
  MODE_DISPATCH: 'dispatch',
  MODE_CURBSIDE: 'curbside',
  MODE_DELIVERY: 'delivery',
  MODE_DRIVE_THRU: 'drivethru',
} as const;
