import { HandoffMode, PICKUP_MODES } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { unavailableLines } from './refused-lines';
import { TimingService } from './timing.service';

export type OpenHandoffs = Partial<Record<HandoffMode, boolean>>;

/**
 * Returns the hand-offs that are possible for all items in the basket: for a scheduled order, all that the restaurant
 * offers, otherwise only those that are open now. Delivery counts as open while the restaurant is open, and so does
 * curbside before its own hours. Dine-in always counts as offered and open.
 */
export function openHandoffs(
  restaurant: Restaurant,
  timing: TimingService,
  basket?: Basket | null,
  { isForLater = !!basket && !basket.inASAPMode() } = {},
): Record<HandoffMode, boolean> {
  // A restaurant without opening hours counts as open.
  const isForNow = !!restaurant.calendars && !isForLater;
  const isPossible = (mode: HandoffMode, isOffered: boolean, isOpen: () => boolean) =>
    !!isOffered && !unavailableLines(mode, basket).length && (!isForNow || isOpen());
  const isTakeoutOpen = () => timing.isTakeoutOpen(restaurant);
  const isCurbsideOpen = () => timing.isCurbsideOpen(restaurant) || timing.isBeforeCurbsideHoursToday(restaurant);
  return {
    pickup: isPossible('pickup', restaurant.canpickup, isTakeoutOpen),
    curbside: isPossible('curbside', restaurant.supportscurbside, isCurbsideOpen),
    drivethru: isPossible('drivethru', restaurant.supportsdrivethru, () => timing.isDriveThruOpen(restaurant)),
    dinein: isPossible('dinein', true, () => true),
    dispatch: isPossible('dispatch', restaurant.supportsdispatch, isTakeoutOpen),
    delivery: isPossible('delivery', restaurant.candeliver, isTakeoutOpen),
  };
}

/** Returns the other ways to collect the food with which an ASAP order is still possible. */
export function otherPickups(restaurant: Restaurant, timing: TimingService, basket: Basket): HandoffMode[] {
  if (!restaurant.supportsonlineordering && !CoreEnvironment.isKiosk) return [];
  const open = openHandoffs(restaurant, timing, basket);
  return PICKUP_MODES.filter(
    (mode) => mode !== basket.deliverymode && open[mode] && timing.isWithinOrderWindow(restaurant, mode),
  );
}
