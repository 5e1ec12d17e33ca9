import { HandoffMode } from '../models/basket-mode';

type Names = Record<HandoffMode, string>;

const PICK_UP = 'Common.Labels.pick_up';
const BY_CAR = { curbside: 'Order.handoff_options.curbside', drivethru: 'Order.handoff_options.drive_thru' };
const OTHERS = { delivery: 'Common.Labels.Delivery', dinein: 'Common.Labels.DineIn' };

/** Names of the hand-offs on several screens. A screen doesn't offer a hand-off without a name. */
export const HANDOFF_NAMES: { address: Names; menu: Names; bag: Partial<Names>; question: Partial<Names> } = {
  address: { pickup: PICK_UP, ...BY_CAR, ...OTHERS, dispatch: OTHERS.delivery },
  // The line above the menu only has room for "Pick Up", not for the kind of pickup.
  menu: { pickup: PICK_UP, curbside: PICK_UP, drivethru: PICK_UP, ...OTHERS, dispatch: OTHERS.delivery },
  bag: { pickup: 'Order.handoff_options.takeout', ...BY_CAR, ...OTHERS },
  // This question doesn't offer dine-in, because such an order starts as a pickup.
  question: { pickup: 'Order.handoff_options.pickup', ...BY_CAR },
};
