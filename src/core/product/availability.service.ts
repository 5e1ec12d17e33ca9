import { DestroyRef, Injectable, NgZone, inject } from '@angular/core';
import { Subscription, exhaustMap, fromEvent, interval, merge } from 'rxjs';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { FreshStartService } from '../shell/fresh-start';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dayjs, Dayjs } from '../util/date';
import { Logger } from '../util/logger.service';

const CHECK_EVERY = 3000;
const IDLE_MS = 300_000;

/**
 * Tells what of the basket can be had where and when. While the app runs it also takes lines out that can no longer be
 * ordered, and clears a kiosk that its guest has left.
 */
@Injectable({ providedIn: 'root' })
export class AvailabilityService {
  /** What a product page has just put into the bag, for the menu page to announce. */
  lastItemAdded: string | null = null;

  protected readonly actions = inject(AppStateActions);
  protected readonly logger = new Logger('AvailabilityService');
  private readonly state = inject(AppStateSelectors).now;
  private readonly locations = inject(GorvelLocationService);
  private readonly text = texts('Error.item_unavailable');
  private readonly freshStart = inject(FreshStartService);
  private readonly zone = inject(NgZone);

  private readonly monitor = new Subscription();
  private lastActiveMoment?: number;
  private lastFreshStart = Date.now();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.monitor.unsubscribe());
    // The page has nothing to redraw as long as nothing changes.
    this.zone.runOutsideAngular(() => {
      if (CoreEnvironment.isKiosk) this.setActiveSubs();
      this.setCheckBasketInterval();
    });
  }

  /** Whether a restaurant has a product for the basket, open or not; the chosen one if no other is given. */
  async isServed(product?: Product | null, restaurant?: Restaurant | null): Promise<boolean> {
    const { basket, selectedLocation } = this.state();
    if (!basket || !product) return true;
    return product.isAvailable(basket, await this.withMenu(restaurant ?? selectedLocation));
  }

  /** Whether it also hands food over at the given time, or else at the basket's, unless `ignoreClosed` leaves that out. */
  async itemAvailableNow(
    restaurant?: Restaurant | null,
    product?: Product | null,
    time?: string | Dayjs | null,
    asap = false,
    ignoreClosed = false,
  ): Promise<boolean> {
    const { basket, selectedLocation } = this.state();
    if (!basket) return true;
    const location = await this.withMenu(restaurant ?? selectedLocation);
    const now = asap || basket.inASAPMode() ? basket.getCurrentTime() : basket.timewanted;
    if (!ignoreClosed && !this.checkStoreIsOpen(location, time ?? now)) return false;
    return product ? this.isServed(product, location) : ignoreClosed;
  }

  /** Whether the restaurant hands food over at that time, or else at the basket's, in the way that the basket asks for. */
  checkStoreIsOpen(restaurant?: Restaurant | null, time?: string | Dayjs | null): boolean {
    const { basket } = this.state();
    if (!basket || !restaurant) return false;
    const moment = dayjs(time ?? basket.getTimeWanted());
    const calendar = restaurant.getHours(basket.getCalendarKey()) ?? restaurant.getBusinessHours();
    return !!calendar?.ranges?.some(
      ({ start, end }) => start && end && !moment.isBefore(start) && !moment.isAfter(end),
    );
  }

  /** The lines of the basket that can't be had at this restaurant, or else at its own, open or not, at the time of the basket. */
  async checkForUnavailableProducts(restaurant?: Restaurant | null): Promise<BasketProduct[]> {
    const { basket } = this.state();
    if (!basket || basket.isEmpty()) return [];
    const location = await this.withMenu(restaurant);
    return basket.products.filter(({ categoryProduct }) => categoryProduct?.isAvailable(basket, location) === false);
  }

  /** Deletes lines from the basket, all at once. Tells the names of those that are gone. */
  async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed = await Promise.all(lines.map((line) => this.remove(line)));
    return lines.filter((_, index) => removed[index]).map(({ name }) => name);
  }

  /** False for an order whose chosen time has passed. */
  validateTimeIsFuture(basket?: Basket | null): boolean {
    return !basket?.inLaterMode() || !basket.timewanted || !basket.getTimeWanted().isBefore(basket.getCurrentTime());
  }

  protected async remove(line: BasketProduct): Promise<boolean> {
    try {
      await this.actions.deleteFromBasket(line);
      return true;
    } catch (failure) {
      this.logger.error('A line could not be taken out of the bag', failure);
      return false;
    }
  }

  /** A restaurant found by a search comes without its menu. */
  private async withMenu(restaurant?: Restaurant | null): Promise<Restaurant | null | undefined> {
    return !restaurant || restaurant.menu ? restaurant : this.locations.location(restaurant.id);
  }

  private setActiveSubs(): void {
    const touches = ['touchend', 'click', 'mousemove', 'keydown'].map((event) =>
      fromEvent(document, event, { passive: true }),
    );
    this.monitor.add(merge(...touches).subscribe(() => this.setLastActiveMoment()));
  }

  private setLastActiveMoment(): void {
    this.lastActiveMoment = Date.now();
  }

  private setCheckBasketInterval(): void {
    const ticks = interval(CHECK_EVERY);
    this.monitor.add(ticks.pipe(exhaustMap(() => this.checkBasketItems())).subscribe());
    if (CoreEnvironment.isKiosk) this.monitor.add(ticks.subscribe(() => this.monitorBasketActivity()));
  }

  private async checkBasketItems(): Promise<void> {
    // At a time that has passed everything may count as sold out; the next step of the order asks for a new one.
    if (!this.validateTimeIsFuture(this.state().basket)) return;
    try {
      const lines = await this.checkForUnavailableProducts();
      if (lines.length) await this.zone.run(() => this.removeAndTell(lines));
    } catch (failure) {
      this.logger.error('The bag could not be checked', failure);
    }
  }

  private async removeAndTell(lines: BasketProduct[]): Promise<void> {
    const removed = await this.removeItems(lines);
    if (!removed.length) return;
    const text = this.text('mobile_desc', { invalids: removed.join(',') });
    void tellGuest(this.actions, { title: this.text('title'), text, button: 'Ok' });
  }

  /**
   * The next guest must find neither the bag nor the account of the last one, nor anything that she left open. While nobody comes
   * the first page is read anew all the same: restaurants open and close, and the platform may have been away.
   */
  private monitorBasketActivity(): void {
    const wasUsed = !!this.lastActiveMoment;
    const since = this.lastActiveMoment ?? this.lastFreshStart;
    // A clock that was put back counts too.
    if (Math.abs(Date.now() - since) <= IDLE_MS) return;
    this.lastActiveMoment = undefined;
    this.lastFreshStart = Date.now();
    this.zone.run(() => {
      if (wasUsed) this.freshStart.forgetGuest();
      this.freshStart.begin();
    });
  }
}
