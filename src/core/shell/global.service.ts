import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Store } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import { tellGuest } from '../facade/alerts';
import type { AppStateActions } from '../facade/app-state-actions.service';
import { pickupModeAt } from '../facade/basket-copy';
import { texts } from '../i18n/texts';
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
import { earliestReadyMoment, waitTimeLabel, waitTimeText } from './wait-time-label';

/** Where an order shall begin, and what takes it there. */
export interface OrderStart {
  actions: AppStateActions;
  store: Store<RootState>;
  products: ProductService;
  location: Restaurant;
  /** Where it shall be delivered to. */
  address?: DeliveryAddress | null;
  basket?: Basket | null;
  /** Of the product or category to open afterwards. */
  slug?: string | null;
}

/** Starts an order at a restaurant, and holds the few things that every page shares. */
@Injectable({ providedIn: 'root' })
export class GlobalService {
  private readonly clock = inject(Clock);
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

  /** Records which lines of the basket the restaurant could not take over. */
  handleNonTransferrableItems(store: Store<RootState>, actions: AppStateActions, location: Restaurant): void {
    const names = now(store).itemsnottransferred;
    if (!names?.length) return;
    const opening = this.errorText('item_not_added_current_availability', { selectedLocation: location.storename });
    actions.appendError(opening + names.join(', '));
    actions.clearNonTransferable();
  }

  /**
   * Takes the order to this restaurant: by another hand-off when it is there already, by a transfer of what is in the
   * basket, or with a new basket. What changed on the way is told in one alert. Fails with the facade's failure.
   */
  async beginOrder(start: OrderStart): Promise<void> {
    const { actions, location, address, basket } = start;
    actions.clearErrors();
    if (basket && basket.vendorid === location.id) {
      await changeHandOff(start, basket);
      this.followUp(start);
    } else if (basket?.isFilled()) {
      await this.transfer(start, basket);
    } else {
      const mode = address ? location.getDeliveryMode() : undefined;
      await actions.createBasket(location, undefined, mode, address ?? undefined);
      redirect(start);
    }
  }

  private async transfer(start: OrderStart, basket: Basket): Promise<void> {
    const { actions, location, address, store } = start;
    const removed = basket.products.map(({ name }) => name).join(', ');
    const becomesAsap = !basket.inASAPMode();
    try {
      const mode = address ? location.getDeliveryMode() : pickupModeAt(location, basket);
      await actions.transferBasket(location, mode, address ?? undefined);
      if (becomesAsap && location.isOpenForBusiness()) {
        // A refusal is on record and shows in the alert of the follow-up.
        await actions.setAsap().catch(() => undefined);
        this.followUp(start);
        return;
      }
      await actions.getBasket();
      this.followUp(start);
      if (now(store).basket?.isEmpty()) this.tellRemoved(actions, removed);
    } catch (failure) {
      this.logger.error('The bag could not be taken to another restaurant', failure);
      throw failure;
    }
  }

  /** Tells in one alert what went wrong or stayed behind on the way to a restaurant, if anything did. */
  tellChanges({ store, actions, location }: Pick<OrderStart, 'store' | 'actions' | 'location'>): void {
    this.handleNonTransferrableItems(store, actions, location);
    const subTitle = this.text('the_following_updates_have_been_made');
    actions.openModalWithErrors(this.text('heads_up'), subTitle, this.text('Okay'));
    actions.clearErrors();
  }

  private followUp(start: OrderStart): void {
    this.tellChanges(start);
    redirect(start);
  }

  private tellRemoved(actions: AppStateActions, removed: string): void {
    const text = this.text('the_following_items_were_removed_transfer_msg', { removed });
    void tellGuest(actions, { title: this.text('heads_up'), text, button: this.text('Okay') });
  }

  /** `waitTimeLabel` as a pair of label and time, else `waitTimeText`. */
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair?: false): string;
  getWaitTimeLabel(translate: TranslateService, basketOrOrder: Basket | Order, asPair: true): [string, string];
  getWaitTimeLabel(_: TranslateService, basketOrOrder: Basket | Order, asPair = false): string | [string, string] {
    return asPair ? waitTimeLabel(basketOrOrder) : waitTimeText(basketOrOrder);
  }

  /** `beginOrder` with its options in a row. */
  beginOrderAt(
    _: Router,
    actions: AppStateActions,
    store: Store<RootState>,
    products: ProductService,
    location: Restaurant,
    address?: DeliveryAddress | null,
    basket?: Basket | null,
    slug?: string | null,
  ): Promise<void> {
    return this.beginOrder({ actions, store, products, location, address, basket, slug });
  }
}

function now(store: Store<RootState>): AppState {
  return store.selectSignal((root) => root.appState)();
}

/** The hand-off at the restaurant where the basket already is. */
function changeHandOff({ actions, location, address }: OrderStart, basket: Basket): Promise<unknown> {
  if (address) return location.candeliver ? actions.makeDelivery(address) : actions.makeDispatch(address);
  const mode = location.canpickup ? 'pickup' : pickupModeAt(location, basket);
  if (mode === 'curbside') return actions.makeCurbside();
  return mode === 'pickup' ? actions.makePickup() : actions.setDeliveryMode(mode);
}

/** Leaves word for the menu page to open the product or category that was asked for. */
function redirect({ store, actions, products, slug }: OrderStart): void {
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
