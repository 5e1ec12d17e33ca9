import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { GlobalService } from '../shell/global.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Dispatched } from '../state/dispatcher';
import { orderingFailure } from '../util/ordering-failure';
import { ReorderUnavailableError } from './reorder-unavailable.error';

/** What the guest can order without, if she likes: items that are sold out, or not sold at that time. */
const UNAVAILABLE = [250, 224, 211, 212];
const BAG = '/order/my-bag';

/** First layer of `OrderService`: what was ordered or kept once goes into the bag again. */
export abstract class OrderReorderBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly state = inject(AppStateSelectors).now;
  protected readonly router = inject(Router);
  protected readonly text = texts();
  private readonly global = inject(GlobalService);

  /**
   * The whole way from a tap on "Reorder" to the bag: asks before it throws away what is in there, and whether to go on without
   * what is sold out. It never fails, and is done when the guest has her answer: bind a card's `[busy]` to it.
   */
  async reorder(source: Order | FavoriteOrder): Promise<void> {
    if (this.state().basket?.isFilled() && !(await this.alertUserHasBasket())) return;
    try {
      await this.createBasketFromOrder(source);
    } catch (failure) {
      await this.processCreateBasketError(failure, source);
    }
  }

  /** Makes a new bag and opens it. Fails before any request when something is not to be had, unless `force` leaves it out. */
  async createBasketFromOrder(source: Order | FavoriteOrder, force = false): Promise<Dispatched<Basket>> {
    const missing = force ? [] : unavailableLines(source);
    if (missing.length) throw new ReorderUnavailableError(missing);
    const answer = await this.actions.createBasketFromOrder(source, force);
    const isDelivery = source instanceof Order && source.isDelivery() && !!source.deliveryaddress;
    if (isDelivery && !this.state().basket?.isEmpty()) await this.setDelivery(source);
    else await this.router.navigateByUrl(BAG);
    return answer;
  }

  /** Says why there is no new bag, and offers to go on without what is not to be had. Done when that is settled. */
  async processCreateBasketError(failure: unknown, source: Order | FavoriteOrder): Promise<void> {
    const { num, message } = orderingFailure(failure);
    if (!UNAVAILABLE.includes(num ?? 0)) return this.apologize(message);
    const goesOn = await askGuest(this.actions, {
      title: "We're Sorry",
      text: message.includes('proceed') ? message : `${message} Would you like to proceed?`,
      isPlainText: true,
      button: 'Yes',
      closeButton: 'No',
      ionAlert: false,
    });
    if (!goesOn) return;
    try {
      await this.createBasketFromOrder(source, true);
    } catch (refusal) {
      await this.apologize(orderingFailure(refusal).message);
    }
  }

  /** Has the new bag brought to where the order went, and opens it. When nobody drives there any more, the guest hears of it first. */
  async setDelivery(order: Order): Promise<void> {
    const { basket, selectedLocation } = this.state();
    try {
      await this.global.beginOrder(selectedLocation!, { address: order.deliveryaddress, basket });
    } catch (failure) {
      const text = orderingFailure(failure).message;
      await tellGuest(this.actions, { title: "Sorry, something's wrong", text, isPlainText: true, button: 'Okay' });
    }
    await this.router.navigateByUrl(BAG);
  }

  /** True when what is in the bag may go. */
  alertUserHasBasket(): Promise<boolean> {
    return askGuest(this.actions, {
      title: this.text('Alert_Action.order_in_progress.title'),
      text: this.text('Alert_Action.order_in_progress.description'),
      button: this.text('Common.Labels.yes_do_it'),
      closeButton: this.text('Common.Labels.Nevermind'),
    });
  }

  private async apologize(text: string): Promise<void> {
    await tellGuest(this.actions, { title: "We're Sorry", text, isPlainText: true, button: 'Ok' });
  }
}

function unavailableLines(source: Order | FavoriteOrder): BasketProduct[] {
  if (source instanceof Order) return source.unavailableproducts ?? [];
  return (source.products ?? []).filter(({ disabled }) => disabled);
}
