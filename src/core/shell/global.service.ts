import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Store } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import type { AppStateActions } from '../facade/app-state-actions.service';
import { pickupModeAt } from '../facade/basket-copy';
import { BasketMode } from '../models/basket-mode';
import { Basket } from '../models/basket.model';
import { DeliveryAddress } from '../models/delivery.model';
import { Order } from '../models/order.model';
import { CategoryRedirect, ProductRedirect } from '../models/redirect.model';
import { Restaurant } from '../models/restaurant.model';
import { AppState } from '../state/app-state';
import { RootState } from '../state/root.reducers';
import { Clock } from '../util/clock.service';
import type { Dayjs } from '../util/date';
import { Logger } from '../util/logger.service';
import { ProductService } from './product.service';
import { earliestReadyMoment, waitTimeLabel } from './wait-time-label';

/** Starts an order at a restaurant, and holds the few things that every page shares. */
@Injectable({ providedIn: 'root' })
export class GlobalService {
  private readonly clock = inject(Clock);
  private readonly translate = inject(TranslateService);
  private readonly logger = new Logger('GlobalService');

  getNow(): Dayjs {
    return this.clock.getNow();
  }

  getEarliestReadyMoment(basketOrOrder: Basket | Order): Dayjs {
    return earliestReadyMoment(basketOrOrder);
  }

  /** How and when the food can be had: "ASAP (12 - 17 minutes.)", or as a pair of label and time. */
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair?: false): string;
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair: true): [string, string];
  getWaitTimeLabel(_: TranslateService, basketOrOrder: Basket | Order, asPair = false): string | [string, string] {
    const [label, time] = waitTimeLabel(basketOrOrder, asPair);
    return asPair ? [label, time] : `${label} (${time}.)`;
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

  /** Records which lines of the basket the restaurant could not take over. */
  handleNonTransferrableItems(store: Store<RootState>, actions: AppStateActions, location: Restaurant): void {
    const names = now(store).itemsnottransferred;
    if (!names?.length) return;
    const opening = this.text('Error.item_not_added_current_availability', { selectedLocation: location.storename });
    actions.appendError(opening + names.join(', '));
    actions.clearNonTransferable();
  }

  /**
   * Takes the order to this restaurant: by another hand-off when it is there already, by a transfer of what is in the
   * basket, or with a new basket. What changed on the way is told in one alert. Fails with the facade's failure.
   */
  async beginOrderAt(
    router: Router,
    actions: AppStateActions,
    store: Store<RootState>,
    products: ProductService,
    location: Restaurant,
    deliveryAddress?: DeliveryAddress | null,
    basket?: Basket | null,
    slug?: string | null,
  ): Promise<void> {
    actions.clearErrors();
    const redirect = () => this.redirect(store, actions, products, slug);
    const followUp = () => {
      this.tellChanges(store, actions, location);
      redirect();
    };
    if (basket && basket.vendorid === location.id) {
      await changeHandOff(actions, location, basket, deliveryAddress);
      followUp();
    } else if (basket?.isFilled()) {
      await this.transfer(store, actions, location, basket, deliveryAddress, followUp);
    } else {
      const mode = deliveryAddress ? location.getDeliveryMode() : undefined;
      await actions.createBasket(location, undefined, mode, deliveryAddress ?? undefined);
      redirect();
    }
  }

  private async transfer(
    store: Store<RootState>,
    actions: AppStateActions,
    location: Restaurant,
    basket: Basket,
    address: DeliveryAddress | null | undefined,
    followUp: () => void,
  ): Promise<void> {
    const removed = basket.products.map(({ name }) => name).join(', ');
    const becomesAsap = !basket.inASAPMode();
    try {
      const mode = address ? location.getDeliveryMode() : pickupModeAt(location, basket);
      await actions.transferBasket(location, mode, address ?? undefined);
      if (becomesAsap && location.isOpenForBusiness()) {
        // A refusal is on record and shows in the alert of the follow-up.
        await actions.setAsap().catch(() => undefined);
        followUp();
        return;
      }
      await actions.getBasket();
      followUp();
      if (now(store).basket?.isEmpty()) this.tellRemoved(actions, removed);
    } catch (error) {
      this.logger.error('error transferring basket.... ', error);
      throw error;
    }
  }

  private tellChanges(store: Store<RootState>, actions: AppStateActions, location: Restaurant): void {
    this.handleNonTransferrableItems(store, actions, location);
    actions.openModalWithErrors(
      this.text('Common.Labels.heads_up'),
      this.text('Common.Labels.the_following_updates_have_been_made'),
      this.text('Common.Labels.Okay'),
    );
    actions.clearErrors();
  }

  private tellRemoved(actions: AppStateActions, removed: string): void {
    const message = this.text('Common.Labels.the_following_items_were_removed_transfer_msg', { removed });
    actions.openAlertModalWith(this.text('Common.Labels.heads_up'), [message], this.text('Common.Labels.Okay'));
  }

  /** Leaves word for the menu page to open this product or category. */
  private redirect(
    store: Store<RootState>,
    actions: AppStateActions,
    products: ProductService,
    slug?: string | null,
  ): void {
    const menu = now(store).selectedMenu;
    if (!slug || !menu) return;
    const holder = products.findProductCategoryById('slug', slug, menu);
    const category = products.findCategoryById('slug', slug, menu);
    if (holder) {
      actions.setProductRedirect(new ProductRedirect({ category_slug: holder.slug, product_slug: slug }));
    } else if (category) {
      actions.setCategoryRedirect(new CategoryRedirect({ category_slug: category.slug }));
    }
  }

  private text(key: string, values?: object): string {
    return this.translate.instant(key, values) as string;
  }
}

function now(store: Store<RootState>): AppState {
  return store.selectSignal((root) => root.appState)();
}

/** The hand-off at the restaurant where the basket already is. */
function changeHandOff(
  actions: AppStateActions,
  location: Restaurant,
  basket: Basket,
  address?: DeliveryAddress | null,
): Promise<unknown> {
  if (address) return location.candeliver ? actions.makeDelivery(address) : actions.makeDispatch(address);
  const mode = location.canpickup ? BasketMode.MODE_PICKUP : pickupModeAt(location, basket);
  if (mode === BasketMode.MODE_CURBSIDE) return actions.makeCurbside();
  return mode === BasketMode.MODE_PICKUP ? actions.makePickup() : actions.setDeliveryMode(mode);
}
