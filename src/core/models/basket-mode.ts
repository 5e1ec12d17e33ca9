/**
 * How the guest gets the food, in the platform's terms. The build names each table that lacks a new mode. It doesn't
 * check the keys of its texts (`core/i18n/default-translations.ts`), nor the local platform's restaurants
 * (`platform/stores/stores.ts` and `stores.data.ts`). For steps that only some modes have, such as a reorder with the
 * same hand-off, search for `isCurbside()`.
 */
export type HandoffMode = 'pickup' | 'curbside' | 'drivethru' | 'dinein' | 'delivery' | 'dispatch';

/** The kind of each mode, because most screens and rules distinguish no more. */
export const HANDOFF_KINDS: Record<HandoffMode, 'pickup' | 'dinein' | 'delivery'> = {
  pickup: 'pickup',
  curbside: 'pickup',
  drivethru: 'pickup',
  dinein: 'dinein',
  delivery: 'delivery',
  dispatch: 'delivery',
};

/** The types of the calendars with the hours of each mode. */
export const HANDOFF_CALENDARS: Record<HandoffMode, string> = {
  pickup: 'carryout',
  curbside: 'curbsidepickup',
  drivethru: 'drivethru',
  dinein: 'business',
  delivery: 'delivery',
  dispatch: 'dispatch',
};

export const HANDOFF_MODES = Object.keys(HANDOFF_KINDS) as HandoffMode[];

/** Modes in which the guest collects the food, in the order in which the bag tries them if a mode is closed. */
export const PICKUP_MODES = HANDOFF_MODES.filter((mode) => HANDOFF_KINDS[mode] === 'pickup');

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
