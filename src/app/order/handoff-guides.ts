import { HandoffMode } from '../../core/models/basket-mode';

/** `text` may be the key of a translation. */
interface Step {
  icon: string;
  text: string;
}

/** How to get the food, for guests who have ordered. All texts except the steps are keys of translations. */
interface HandoffGuide {
  /** The heading of the address. */
  place: string;
  /** A sentence about the arrival. Dine-in has its own text in the markup. */
  arrival?: string;
  /** Empty if the guest doesn't collect the food. */
  steps: Step[];
  /** Replaces `steps` at a kiosk, where the guest is already in the restaurant. */
  kioskSteps?: Step[];
  /** For a guest who has reported the arrival. */
  arrived: { heading: string; text: string };
}

const AT_THE_COUNTER: HandoffGuide = {
  place: 'Confirmation.pickup_location',
  arrival: 'Order.arrival_come_inside_or_drivethru',
  steps: [
    { icon: 'store-24', text: 'Upon arrival, skip the line and meet us at the pick up counter.' },
    {
      icon: 'curbside-24',
      text: 'You may also join the drive-thru line and let us know that you are picking up an order.',
    },
  ],
  kioskSteps: [
    { icon: 'clock-24', text: 'Confirmation.dinein_instructions_text' },
    { icon: 'store-24', text: 'Confirmation.pickup_instruction3' },
  ],
  arrived: { heading: 'Confirmation.pickup_instructions', text: 'Confirmation.pickup_instruction3' },
};

const AT_THE_CAR: HandoffGuide = {
  place: 'Confirmation.pickup_location',
  arrival: 'Order.arrivel_park_near_restaurant',
  steps: [
    {
      icon: 'curbside-24',
      text: 'Find a marked or open parking space close to the restaurant and we’ll bring your order to you once ready.',
    },
    { icon: 'store-24', text: 'You may also come inside or join the drive-thru line to pick up your order.' },
  ],
  arrived: {
    heading: 'Confirmation.curbside_instructions',
    text: 'Arrival_Notifications.Confirmation.alternate_curbside_instructions3',
  },
};

const AT_THE_TABLE: HandoffGuide = {
  place: 'Confirmation.dinein_location',
  steps: [],
  arrived: AT_THE_COUNTER.arrived,
};

const AT_THE_DOOR: HandoffGuide = {
  place: 'Confirmation.delivery_address',
  arrival: 'Order.confirmation_delivery_instructions',
  steps: [],
  arrived: AT_THE_COUNTER.arrived,
};

export const HANDOFF_GUIDES: Record<HandoffMode, HandoffGuide> = {
  pickup: AT_THE_COUNTER,
  curbside: AT_THE_CAR,
  drivethru: AT_THE_COUNTER,
  dinein: AT_THE_TABLE,
  delivery: AT_THE_DOOR,
  dispatch: AT_THE_DOOR,
};
