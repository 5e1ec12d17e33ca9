import { HandoffMode } from '../models/basket-mode';

type Names = Record<HandoffMode, string>;
/** `null` for a mode that the screen doesn't offer. */
type OfferedNames = Record<HandoffMode, string | null>;

const PICK_UP = 'Common.Labels.pick_up';
const DELIVERY = 'Common.Labels.Delivery';
const BY_CAR = { curbside: 'Order.handoff_options.curbside', drivethru: 'Order.handoff_options.drive_thru' };
const OTHERS = { dinein: 'Common.Labels.DineIn', delivery: DELIVERY, dispatch: DELIVERY };
const TAKEOUT = 'Order.handoff_options.takeout';
const ORDER = {
  pickup: 'Order.handoff_options.pickup',
  ...BY_CAR,
  dinein: OTHERS.dinein,
  delivery: 'Order.handoff_options.delivery',
  dispatch: 'Order.handoff_options.delivery',
};

/** The keys of the hand-offs' names on each screen. */
export const HANDOFF_NAMES: Record<'address' | 'menu' | 'order' | 'finder', Names> &
  Record<'bag' | 'question', OfferedNames> = {
  address: { pickup: PICK_UP, ...BY_CAR, ...OTHERS },
  // The line above the menu only has room for "Pick Up", not for the kind of pickup.
  menu: { pickup: PICK_UP, curbside: PICK_UP, drivethru: PICK_UP, ...OTHERS },
  // On the confirmation, and above a restaurant's hours outside the finder.
  order: ORDER,
  finder: { ...ORDER, pickup: TAKEOUT },
  bag: { pickup: TAKEOUT, ...BY_CAR, ...OTHERS, dispatch: null },
  // This question doesn't offer dine-in, because such an order starts as a pickup.
  question: { pickup: ORDER.pickup, ...BY_CAR, dinein: null, delivery: null, dispatch: null },
};

/** The names where texts have no keys: on the card of a recent order, in sentences, and before the time of an order. */
export const HANDOFF_WORDS: Record<'card' | 'sentence' | 'time', Names> = {
  card: {
    pickup: 'Pick Up',
    curbside: 'Pick Up',
    drivethru: 'Drive-Thru',
    dinein: 'Dine-In',
    delivery: 'Delivery',
    dispatch: 'Delivery',
  },
  sentence: {
    pickup: 'pickup',
    curbside: 'curbside pickup',
    drivethru: 'drive-thru',
    dinein: 'dine-in',
    delivery: 'delivery',
    dispatch: 'delivery',
  },
  // For other brands.
  time: {
    pickup: 'Pickup time:',
    curbside: 'Curbside time:',
    drivethru: 'Delivery time:',
    dinein: 'Delivery time:',
    delivery: 'Delivery time:',
    dispatch: 'Delivery time:',
  },
};
