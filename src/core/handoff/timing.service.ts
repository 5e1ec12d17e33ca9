import { Injectable } from '@angular/core';
import { HandoffMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { nowAt } from '../util/date';
import { closingTime } from './closing-time';

/** Hand-off modes whose last orders follow the calendar of another name. */
const CALENDARS: Partial<Record<HandoffMode | 'business', string>> = {
  curbside: 'curbsidepickup',
  pickup: 'business',
  dinein: 'business',
};

/** Tells at the moment of asking how a restaurant hands food over, by its calendars of today. */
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

  /** Whether a guest can order there now and fetch her food in one way or another. */
  takesOrders(restaurant: Restaurant): boolean {
    const { supportsonlineordering, canpickup, supportscurbside, supportsdrivethru } = restaurant;
    const isOpen =
      (canpickup && this.isTakeoutOpen(restaurant)) ||
      (supportscurbside && this.isCurbsideOpen(restaurant)) ||
      (supportsdrivethru && this.isDriveThruOpen(restaurant));
    return supportsonlineordering && isOpen;
  }

  /** The restaurant is open, but its curbside service has yet to begin. */
  isBeforeCurbsideHoursToday(restaurant: Restaurant): boolean {
    const { start } = restaurant.getHoursForToday('curbsidepickup');
    return !!start && restaurant.isOpenForBusiness() && nowAt().isBefore(start);
  }

  /** Whether an order for right now still comes early enough before closing. */
  isWithinOrderWindow(restaurant: Restaurant, mode: HandoffMode | 'business' = 'business'): boolean {
    const calendar = CALENDARS[mode] ?? mode;
    const { end } = restaurant.getHoursForToday(calendar);
    if (!end || !restaurant.isOpenForBusiness()) return false;
    const closing = closingTime(end, restaurant.getHours(calendar)?.ranges);
    return nowAt().isBefore(closing.subtract(CoreEnvironment.dosNotSupportOrders2CloseOffset ?? 0, 'minute'));
  }

  /** Whether a product that is always on sale can be had now, by the hand-off of the basket. */
  itemAvailableCheck2(restaurant: Restaurant, product: Product, basket: Basket): boolean {
    return restaurant.getHoursForToday(basket.getCalendarKey()).openNow && !!product.availability?.always;
  }
}
