import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';
import { TimingService } from './timing.service';

export type OpenHandoffs = Partial<Record<HandoffMode, boolean>>;

/**
 * The ways in which the restaurant can hand this order over: for an order that waits for its time whatever the restaurant
 * offers, else only what is open now.
 */
export function openHandoffs(restaurant: Restaurant, timing: TimingService, basket?: Basket | null): OpenHandoffs {
  // Without its hours there is nothing to be said against a restaurant.
  const isForNow = !!restaurant.calendars && (!basket || basket.inASAPMode());
  const isPossible = (isOffered: boolean, isOpen: () => boolean) => !!isOffered && (!isForNow || isOpen());
  const isTakeoutOpen = () => timing.isTakeoutOpen(restaurant);
  const isCurbsideOpen = () => timing.isCurbsideOpen(restaurant) || timing.isBeforeCurbsideHoursToday(restaurant);
  return {
    pickup: isPossible(restaurant.canpickup, isTakeoutOpen),
    curbside: isPossible(restaurant.supportscurbside, isCurbsideOpen),
    drivethru: isPossible(restaurant.supportsdrivethru, () => timing.isDriveThruOpen(restaurant)),
    dinein: true,
    dispatch: isPossible(restaurant.supportsdispatch, isTakeoutOpen),
    delivery: isPossible(restaurant.candeliver, isTakeoutOpen),
  };
}
