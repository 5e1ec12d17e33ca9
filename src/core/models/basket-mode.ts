/** How the guest gets the food, in the platform's terms. */
export type HandoffMode = 'pickup' | 'curbside' | 'drivethru' | 'dinein' | 'delivery' | 'dispatch';

/** Modes in which the guest collects the food, in the order in which the bag tries them if a mode is closed. */
export const PICKUP_MODES: HandoffMode[] = ['pickup', 'curbside', 'drivethru'];

/** The wanted time: now, a chosen time (`advance`, `later`), or when the guest starts the order (`manualfire`). */
export type TimeMode = 'asap' | 'advance' | 'later' | 'manualfire';

/** For other brands: values of both types under older names. */
export const BasketMode = {
  ASAP: 'asap',
  LATER: 'later',
  MODE_PICKUP: 'pickup',
  MODE_DISPATCH: 'dispatch',
  MODE_CURBSIDE: 'curbside',
  MODE_DELIVERY: 'delivery',
  MODE_DRIVE_THRU: 'drivethru',
} as const;
