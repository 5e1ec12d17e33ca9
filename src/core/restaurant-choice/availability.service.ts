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
 * Checks which items are available, where and when. Also removes lines from the basket that can't be ordered any more,
 * and resets an idle kiosk.
 */
@Injectable({ providedIn: 'root' })
export class AvailabilityService {
  /** The name of the item that a product page has just added. The menu page then informs the guest. */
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
    // These checks must not trigger change detection while nothing changes.
    this.zone.runOutsideAngular(() => {
      if (CoreEnvironment.isKiosk) this.setActiveSubs();
      this.setCheckBasketInterval();
    });
  }

  /**
   * Whether the menu has the product at the basket's time, even while the restaurant is closed. Without a basket, this
   * is `true`. At another restaurant than the basket's, this is `true` only for products in the basket.
   */
  async isServed(product?: Product | null, restaurant?: Restaurant | null): Promise<boolean> {
    const { basket, selectedLocation } = this.state();
    if (!basket || !product) return true;
    return product.isAvailable(basket, await this.withMenu(restaurant ?? selectedLocation));
  }

  /**
   * Whether `isServed` is `true` for a product, and the restaurant is open at `time`, by default the basket's.
   * `ignoreClosed` skips the second check. Always `true` without a basket.
   */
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

  /** Whether the restaurant is open for the basket's hand-off mode and time, or at `time`. `false` without a basket. */
  checkStoreIsOpen(restaurant?: Restaurant | null, time?: string | Dayjs | null): boolean {
    const { basket } = this.state();
    if (!basket || !restaurant) return false;
    const moment = dayjs(time ?? basket.getTimeWanted());
    const calendar = restaurant.getHours(basket.getCalendarKey()) ?? restaurant.getBusinessHours();
    return !!calendar?.ranges?.some(
      ({ start, end }) => start && end && !moment.isBefore(start) && !moment.isAfter(end),
    );
  }

  /**
   * Returns lines that the menu excludes at the basket's time, by default at the basket's restaurant. Ignores whether
   * the restaurant is open.
   */
  async checkForUnavailableProducts(restaurant?: Restaurant | null): Promise<BasketProduct[]> {
    const { basket } = this.state();
    if (!basket || basket.isEmpty()) return [];
    const location = await this.withMenu(restaurant);
    return basket.products.filter(({ categoryProduct }) => categoryProduct?.isAvailable(basket, location) === false);
  }

  /** Deletes lines from the basket. Returns the names of the deleted ones. */
  async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed = await Promise.all(lines.map((line) => this.remove(line)));
    return lines.filter((_, index) => removed[index]).map(({ name }) => name);
  }

  /** Whether the basket's chosen time hasn't passed yet. Also `true` if no time is chosen. */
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

  /** Loads the restaurant again if it has no menu, for example after a search. */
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
    // After the order's time has passed, items may seem unavailable. The guest can still choose a new time.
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
   * Resets an idle kiosk, so that the next guest finds no bag, account or open page of the last one. Even without
   * guests, reloads the first page, because opening hours change, and the platform may have been unavailable.
   */
  private monitorBasketActivity(): void {
    // After a reload for missing code, the guest may have left without another touch.
    const wasUsed = !!this.lastActiveMoment || this.freshStart.hasGuest();
    const since = this.lastActiveMoment ?? this.lastFreshStart;
    // `Math.abs`, because the clock may have been set back.
    if (Math.abs(Date.now() - since) <= IDLE_MS) return;
    this.lastActiveMoment = undefined;
    this.lastFreshStart = Date.now();
    this.zone.run(() => {
      if (wasUsed) this.freshStart.forgetGuest();
      this.freshStart.begin();
    });
  }
}
