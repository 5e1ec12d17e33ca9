import { Injectable } from '@angular/core';
import { HANDOFF_CALENDARS, HandoffMode, PICKUP_MODES } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { nowAt } from '../util/date';
import { closingTime } from './closing-time';

/** Checks by today's calendars which kinds of hand-off a restaurant offers now. */
@Injectable({ providedIn: 'root' })
export class TimingService {
  isTakeoutOpen(restaurant: Restaurant): boolean {
    return restaurant.isOpenForBusiness();
  }

  isCurbsideOpen(restaurant: Restaurant): boolean {
    return restaurant.getHoursForToday('curbsidepickup').openNow;
  }

  isDriveThruOpen(restaurant: Restaurant): boolean {
    return restaurant.getHoursForToday('drivethru').openNow;
  }

  isDeliveryOpen(restaurant: Restaurant): boolean {
    return restaurant.getHoursForToday(restaurant.getDeliveryMode()).openNow;
  }

  /** Whether a guest can order now and collect the food, in at least one way. */
  takesOrders(restaurant: Restaurant): boolean {
    const offers = restaurant.getHandoffs();
    const isOpen = (mode: HandoffMode) => restaurant.getHoursForToday(calendarOf(mode)).openNow;
    return restaurant.supportsonlineordering && PICKUP_MODES.some((mode) => offers[mode] && isOpen(mode));
  }

  /** Whether the restaurant is open, but its curbside service begins later. */
  isBeforeCurbsideHoursToday(restaurant: Restaurant): boolean {
    const { start } = restaurant.getHoursForToday('curbsidepickup');
    return !!start && restaurant.isOpenForBusiness() && nowAt().isBefore(start);
  }

  /** Whether there is still time for an ASAP order before this kind of hand-off ends. It may begin later today. */
  isWithinOrderWindow(restaurant: Restaurant, mode: HandoffMode | 'business' = 'business'): boolean {
    const calendar = calendarOf(mode);
    const { end } = restaurant.getHoursForToday(calendar);
    if (!end || !restaurant.isOpenForBusiness()) return false;
    const closing = closingTime(end, restaurant.getHours(calendar)?.ranges);
    return nowAt().isBefore(closing.subtract(CoreEnvironment.dosNotSupportOrders2CloseOffset ?? 0, 'minute'));
  }

  /** Whether a product has no time limits, and the basket's hand-off mode is open now. */
  itemAvailableCheck2(restaurant: Restaurant, product: Product, basket: Basket): boolean {
    return restaurant.getHoursForToday(basket.getCalendarKey()).openNow && !!product.availability?.always;
  }
}

/** Returns the calendar that says whether a hand-off is open. A pickup is possible while the restaurant is open. */
function calendarOf(mode: HandoffMode | 'business'): string {
  return mode === 'pickup' || mode === 'business' ? 'business' : HANDOFF_CALENDARS[mode];
}
