import { inject } from '@angular/core';
import { CLOSES_SOON } from '../../../core/handoff/closing-time';
import { takesLaterToday } from '../../../core/handoff/later-time';
import { otherPickups } from '../../../core/handoff/open-handoffs';
import { TimingService } from '../../../core/handoff/timing.service';
import { HANDOFF_NAMES } from '../../../core/i18n/handoff-names';
import { texts } from '../../../core/i18n/texts';
import { HandoffMode } from '../../../core/models/basket-mode';
import { Basket } from '../../../core/models/basket.model';
import { Category } from '../../../core/models/category.model';
import { hasAvailableProduct } from '../../../core/models/menu-lookups';
import { Restaurant } from '../../../core/models/restaurant.model';
import { AvailabilityService } from '../../../core/restaurant-choice/availability.service';
import { Dayjs } from '../../../core/util/date';
import { Environment } from '../../settings/environment';
import { baseCategoryName } from './category-name';

/** Why the guest can't order for the time of the basket, and what they can choose instead. */
export interface OrderProblem {
  text: string;
  solution?: 'time' | 'restaurant' | false;
}

/** Finds what prevents an order from the menu: the restaurant, its hours, or those of a category. */
export class OrderProblems {
  private readonly availability = inject(AvailabilityService);
  private readonly timing = inject(TimingService);
  private readonly text = texts();

  /** Without `category`, ignores when food is served. */
  find(location: Restaurant, basket: Basket, category?: Category | null): OrderProblem | null {
    // A kiosk accepts orders, even if the restaurant accepts none online.
    if (!location.supportsonlineordering && !Environment.isKiosk) {
      return { text: Environment.availabilityOnlineUnsupported!, solution: 'restaurant' };
    }
    return this.closure(location, basket) ?? (category ? this.missedCategory(location, basket, category) : null);
  }

  private closure(location: Restaurant, basket: Basket): OrderProblem | null {
    if (!location.calendars?.length) return null;
    const isForNow = basket.inASAPMode();
    const [other] = isForNow ? otherPickups(location, this.timing, basket) : [];
    const isOpen = this.availability.checkStoreIsOpen(location);
    if (isOpen && (!isForNow || other || this.timing.isWithinOrderWindow(location, basket.deliverymode))) return null;
    const text = isOpen ? CLOSES_SOON : this.closedText(location, basket, other);
    if (takesLaterToday(location, basket)) return { text, solution: 'time' };
    return { text, solution: !other && !Environment.isKiosk && 'restaurant' };
  }

  /** Says who is closed: the restaurant, or only the hand-off. `other` is a hand-off that is open. */
  private closedText(location: Restaurant, basket: Basket, other?: HandoffMode): string {
    const time = basket.getTimeWanted();
    if (!location.getHoursForToday('business', time).openNow) return `This restaurant is closed ${timeText(basket)}.`;
    const nameOf = (mode: HandoffMode) => this.text(HANDOFF_NAMES.address[mode]);
    const name = nameOf(basket.deliverymode);
    const { start } = location.getHoursForToday(basket.getCalendarKey(), time);
    if (start?.isAfter(time)) return `${name} begins at ${start.format('h:mm A')}.`;
    return `${name} is closed ${timeText(basket)}${other ? `, but ${nameOf(other)} is open` : ''}.`;
  }

  private missedCategory(location: Restaurant, basket: Basket, category: Category): OrderProblem | null {
    if (hasAvailableProduct(category, basket)) return null;
    const then = new Basket({ ...basket });
    const isServedAt = (timewanted: Dayjs) => hasAvailableProduct(category, Object.assign(then, { timewanted }));
    return {
      text: `${baseCategoryName(category.name)} is not served ${timeText(basket)}.`,
      solution: takesLaterToday(location, basket, isServedAt) && 'time',
    };
  }
}

const timeText = (basket: Basket) => (basket.inASAPMode() ? 'right now' : 'at the time of your order');
