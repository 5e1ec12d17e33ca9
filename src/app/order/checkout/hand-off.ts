/*
 * Turns a basket and its restaurant into the icon, label, address and link that describe the
 * hand-off. A delivery shows the guest's address, and the other modes show the restaurant's.
 */
import { Basket } from '../../../core/models/basket.model';
import { Restaurant } from '../../../core/models/restaurant.model';

/** How the food gets to the guest, as the order's details tell it. */
export interface HandOff {
  icon: string;
  label: string;
  address?: string;
  /** Where another address can be chosen. */
  link: string;
  /** "To" stands before the address. */
  isGoal: boolean;
}

const LABELS: Record<string, string | undefined> = {
  curbside: 'Common.Labels.Curbside',
  pickup: 'Common.Labels.pick_up',
  drivethru: 'Order.handoff_options.drive_thru',
  dispatch: 'Common.Labels.Delivery',
  delivery: 'Common.Labels.Delivery',
  dinein: 'Common.Labels.DineIn',
};

export function handOff(basket: Basket, restaurant: Restaurant | null): HandOff {
  const { deliverymode: mode, deliveryaddress } = basket;
  const isDineIn = mode === 'dinein';
  const icon = isDineIn ? 'burger-primary' : 'location-16';
  // A mode that isn't in the table gets an empty label.
  const label = LABELS[mode] ?? '';
  if (basket.isDelivery()) {
    // Without an address the result has none, but it still links to the page where one can be
    // entered.
    const address = deliveryaddress ? line(deliveryaddress, deliveryaddress.zipcode) : undefined;
    return { icon, label, address, link: '/order/action/delivery', isGoal: true };
  }
  const address = restaurant ? line(restaurant, restaurant.zip) : undefined;
  // Guests who dine in are shown the address without "To", unlike those who pick up.
  return { icon, label, address, link: '/', isGoal: !isDineIn };
}

type Place = { streetaddress: string | null; city: string | null; state: string | null };

function line({ streetaddress, city, state }: Place, zip: string | null): string {
  return `${streetaddress}, ${city}, ${state} ${zip}`;
}
