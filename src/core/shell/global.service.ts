import { Injectable, inject } from '@angular/core';
import type { Router } from '@angular/router';
import type { Store } from '@ngrx/store';
import type { TranslateService } from '@ngx-translate/core';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { pickupModeAt } from '../facade/basket-copy';
import { texts } from '../i18n/texts';
import { Basket } from '../models/basket.model';
import { DeliveryAddress } from '../models/delivery.model';
import { Order } from '../models/order.model';
import { CategoryRedirect, ProductRedirect } from '../models/redirect.model';
import { Restaurant } from '../models/restaurant.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import type { RootState } from '../state/root.reducers';
import { Clock } from '../util/clock.service';
import type { Dayjs } from '../util/date';
import { Logger } from '../util/logger.service';
import { hasRefusalNumber } from '../util/ordering-failure';
import { ProductService } from './product.service';
import { earliestReadyMoment, lostTimeText, waitTimeLabel, waitTimeText } from './wait-time-label';

/** Optional data for `beginOrder`. */
export interface OrderWish {
  address?: DeliveryAddress | null;
  basket?: Basket | null;
  /** The slug of a product or category to open afterwards. */
  slug?: string | null;
}

/** Starts an order at a restaurant, and has some functions for all pages. */
@Injectable({ providedIn: 'root' })
export class GlobalService {
  private readonly clock = inject(Clock);
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly products = inject(ProductService);
  private readonly text = texts('Common.Labels');
  private readonly errorText = texts('Error');
  private readonly logger = new Logger('GlobalService');

  getNow(): Dayjs {
    return this.clock.getNow();
  }

  getEarliestReadyMoment(basketOrOrder: Basket | Order): Dayjs {
    return earliestReadyMoment(basketOrOrder);
  }

  getDefaultCarouselConfig(dots = true) {
    return {
      dots,
      arrows: false,
      autoplay: true,
      autoplaySpeed: 10_000,
      mobileFirst: true,
      infinite: false,
      responsive: [
        { breakpoint: 320 },
        { breakpoint: 850, settings: { slidesToShow: 2, arrows: true } },
        { breakpoint: 1366, settings: { slidesToShow: 3, arrows: true } },
      ],
    };
  }

  /**
   * Starts the order at this restaurant: changes the hand-off mode if the basket is already there, otherwise transfers
   * the items or creates a basket. Shows the changes to the guest. Rejects with the facade's failure.
   */
  async beginOrder(location: Restaurant, { address, basket, slug }: OrderWish): Promise<void> {
    const { actions } = this;
    actions.clearErrors();
    if (basket && basket.vendorid === location.id) {
      await this.changeHandOff(location, basket, address);
      this.showChanges(location);
    } else if (basket?.isFilled()) {
      await this.transfer(location, basket, address);
    } else {
      const mode = address ? location.getDeliveryMode() : undefined;
      await actions.createBasket(location, undefined, mode, address ?? undefined);
    }
    if (slug) this.redirect(slug);
  }

  /** Shows all problems, and the items that weren't transferred, in one alert. Does nothing if there are none. */
  showChanges(location: Restaurant): void {
    this.noteLinesLeftBehind(location);
    const subTitle = this.text('the_following_updates_have_been_made');
    this.actions.openModalWithErrors(this.text('heads_up'), subTitle, this.text('Okay'));
    this.actions.clearErrors();
  }

  /** Changes the hand-off mode at the basket's restaurant. */
  private changeHandOff(location: Restaurant, basket: Basket, address?: DeliveryAddress | null): Promise<unknown> {
    const { actions } = this;
    if (address) return location.candeliver ? actions.makeDelivery(address) : actions.makeDispatch(address);
    const mode = location.canpickup ? 'pickup' : pickupModeAt(location, basket);
    if (mode === 'curbside') return actions.makeCurbside();
    return mode === 'pickup' ? actions.makePickup() : actions.setDeliveryMode(mode);
  }

  private async transfer(location: Restaurant, basket: Basket, address?: DeliveryAddress | null): Promise<void> {
    const { actions } = this;
    const removed = basket.products.map(({ name }) => name).join(', ');
    const becomesAsap = !basket.inASAPMode();
    try {
      const mode = address ? location.getDeliveryMode() : pickupModeAt(location, basket);
      await actions.transferBasket(location, mode, address ?? undefined);
      if (becomesAsap && location.isOpenForBusiness()) {
        await actions.setAsap().catch((failure) => {
          // `showChanges()` also shows a refusal. After any other failure, only the time matters to the guest.
          if (!hasRefusalNumber(failure)) actions.clearErrors();
        });
        this.reportLostTime(basket);
        return this.showChanges(location);
      }
      // The bag has already moved. So if it can't be reloaded, the alert must not show that as a problem.
      if (!(await actions.getBasket())) actions.clearErrors();
      this.reportLostTime(basket);
      this.showChanges(location);
      if (this.state().basket?.isEmpty()) this.showRemoved(removed);
    } catch (failure) {
      this.logger.error('The bag could not be taken to another restaurant', failure);
      throw failure;
    }
  }

  private noteLinesLeftBehind(location: Restaurant): void {
    const names = this.state().itemsnottransferred;
    if (!names?.length) return;
    const opening = this.errorText('item_not_added_current_availability', { selectedLocation: location.storename });
    this.actions.appendError(opening + names.join(', '));
    this.actions.clearNonTransferable();
  }

  /** Warns that food for later would be made at once, or may be, because there was no response. */
  private reportLostTime(before: Basket): void {
    const isUnsure = this.actions.isBasketUnsure();
    if (before.inASAPMode() || !(isUnsure || this.state().basket?.inASAPMode())) return;
    const now = isUnsure ? 'Please check its time in your bag.' : undefined;
    this.actions.appendError(lostTimeText(before.getTimeWanted(), now));
  }

  private showRemoved(removed: string): void {
    const text = this.text('the_following_items_were_removed_transfer_msg', { removed });
    void tellGuest(this.actions, { title: this.text('heads_up'), text, button: this.text('Okay') });
  }

  /** Makes the menu page open this product or category. */
  private redirect(slug: string): void {
    const { selectedMenu } = this.state();
    const holder = this.products.findProductCategoryById('slug', slug, selectedMenu);
    const category = this.products.findCategoryById('slug', slug, selectedMenu);
    if (holder) {
      this.actions.setProductRedirect(new ProductRedirect({ category_slug: holder.slug, product_slug: slug }));
    } else if (category) {
      this.actions.setCategoryRedirect(new CategoryRedirect({ category_slug: category.slug }));
    }
  }

  // For other brands.
  // They also pass services that these methods don't need.

  /** Returns `waitTimeLabel` with `asPair`, otherwise `waitTimeText`. */
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair?: false): string;
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair: true): [string, string];
  getWaitTimeLabel(_: TranslateService, basketOrOrder: Basket | Order, asPair = false): string | [string, string] {
    return asPair ? waitTimeLabel(basketOrOrder) : waitTimeText(basketOrOrder);
  }

  beginOrderAt(
    ...[, , , , location, address, basket, slug]: [
      router: Router,
      actions: AppStateActions,
      store: Store<RootState>,
      products: ProductService,
      location: Restaurant,
      address?: DeliveryAddress | null,
      basket?: Basket | null,
      slug?: string | null,
    ]
  ): Promise<void> {
    return this.beginOrder(location, { address, basket, slug });
  }

  handleNonTransferrableItems(
    ...[, , location]: [store: Store<RootState>, actions: AppStateActions, location: Restaurant]
  ): void {
    this.noteLinesLeftBehind(location);
  }
}
