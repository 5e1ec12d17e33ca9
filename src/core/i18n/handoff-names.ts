import { HandoffMode } from '../models/basket-mode';

type Names = Record<HandoffMode, string>;

const PICK_UP = 'Common.Labels.pick_up';
const BY_CAR = { curbside: 'Order.handoff_options.curbside', drivethru: 'Order.handoff_options.drive_thru' };
const OTHERS = { delivery: 'Common.Labels.Delivery', dinein: 'Common.Labels.DineIn' };

/** The texts with which each screen names a hand-off. A screen doesn't offer what it has no name for. */
export const HANDOFF_NAMES: { address: Names; menu: Names; bag: Partial<Names>; question: Partial<Names> } = {
  address: { pickup: PICK_UP, ...BY_CAR, ...OTHERS, dispatch: OTHERS.delivery },
  // One line above the menu has room for whether the guest comes, not for how.
  menu: { pickup: PICK_UP, curbside: PICK_UP, drivethru: PICK_UP, ...OTHERS, dispatch: OTHERS.delivery },
  bag: { pickup: 'Order.handoff_options.takeout', ...BY_CAR, ...OTHERS },
  // Eating in has no answer of its own: such an order begins as one to pick up.
  question: { pickup: 'Order.handoff_options.pickup', ...BY_CAR },
};
