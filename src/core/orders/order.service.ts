import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { MemberSession } from '../api/member-session.service';
import { Question, askGuest, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { unavailableFailure, unavailableNames } from '../facade/missing-items';
import { HANDOFF_NAMES } from '../i18n/handoff-names';
import { texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { GlobalService } from '../shell/global.service';
import { stayCheck } from '../shell/stay-check';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Dispatched } from '../state/dispatcher';
import { isHandled } from '../util/handled-failure';
import { Logger } from '../util/logger.service';
import { RefusalNumber, orderingFailure } from '../util/ordering-failure';
import { associatedFavorite } from './associated-favorite';
import {
  basketAddress,
  handoffInstructions,
  isHiddenLine,
  canShareArrival,
  readyDay,
  readyTime,
  timeTilReady,
} from './order-words';
import { ReorderUnavailableError } from './reorder-unavailable.error';

/** Refusals after which the guest can order without the items that aren't available. */
const UNAVAILABLE: number[] = [
  RefusalNumber.ReorderLacksItems,
  RefusalNumber.SomeItemsSoldOut,
  RefusalNumber.ItemSoldOut,
  RefusalNumber.ItemNotAtThatTime,
];
const BAG = '/order/my-bag';

interface Popover {
  isOpen(): boolean;
  open(content: unknown): void;
  close(): void;
}

/**
 * Operations on placed and favourite orders: reorder, cancel, change, and add or remove favourites. Texts about orders
 * come from `order-words.ts`.
 */
@Injectable({ providedIn: 'root' })
export class OrderService {
  protected readonly actions = inject(AppStateActions);
  protected readonly state = inject(AppStateSelectors).now;
  protected readonly router = inject(Router);
  protected readonly text = texts();
  private readonly session = inject(MemberSession);
  private readonly global = inject(GlobalService);
  private readonly platform = inject(Platform);
  private readonly logger = new Logger('OrderService');

  /**
   * Creates a bag with the same items and opens it. Asks before it replaces a filled bag, and whether to continue
   * without sold-out items. Never rejects, because it shows failures itself.
   */
  async reorder(source: Order | FavoriteOrder): Promise<void> {
    if (this.state().basket?.isFilled() && !(await this.alertUserHasBasket())) return;
    try {
      await this.createBasketFromOrder(source);
    } catch (failure) {
      await this.processCreateBasketError(failure, source);
    }
  }

  /**
   * Creates a new bag, and opens it if the guest is still on the page. Rejects without a request if items are
   * unavailable; `force` leaves them out.
   */
  async createBasketFromOrder(source: Order | FavoriteOrder, force = false): Promise<Dispatched<Basket>> {
    const missing = force ? [] : unavailableLines(source);
    if (missing.length) throw new ReorderUnavailableError(missing);
    const isOnPage = stayCheck(this.router);
    const answer = await this.actions.createBasketFromOrder(source, force);
    const isDelivery = source instanceof Order && source.isDelivery() && !!source.deliveryaddress;
    // If the new bag isn't for delivery, send the address again to show the reason.
    if (isDelivery && !answer.payload.isDelivery()) await this.setDelivery(source, isOnPage);
    else if (isOnPage()) await this.router.navigateByUrl(BAG);
    return answer;
  }

  /** Shows why the reorder failed, and offers to continue without unavailable items. */
  async processCreateBasketError(failure: unknown, source: Order | FavoriteOrder): Promise<void> {
    if (isHandled(failure)) return;
    const { num, message } = orderingFailure(failure);
    if (!UNAVAILABLE.includes(num ?? 0)) return this.apologize(failure);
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
      await this.apologize(refusal);
    }
  }

  /** Sets the delivery address of the old order and opens the bag. If that fails, shows the reason first. */
  async setDelivery(order: Order, isOnPage = stayCheck(this.router)): Promise<void> {
    const { basket, selectedLocation } = this.state();
    const wish = { address: order.deliveryaddress, basket };
    try {
      if (!basket?.isEmpty()) await this.global.beginOrder(selectedLocation!, wish);
    } catch (failure) {
      await tellGuest(this.actions, { title: "Sorry, something's wrong", failure, button: 'Okay' });
    }
    if (isOnPage()) await this.router.navigateByUrl(BAG);
  }

  /** Asks whether the filled bag may be replaced. */
  alertUserHasBasket(): Promise<boolean> {
    return askGuest(this.actions, {
      title: this.text('Alert_Action.order_in_progress.title'),
      text: this.text('Alert_Action.order_in_progress.description'),
      button: this.text('Common.Labels.yes_do_it'),
      closeButton: this.text('Common.Labels.Nevermind'),
    });
  }

  /** Asks, then cancels the order. Returns whether it was cancelled; rejects after a failure. */
  async cancelOrder(order: Order): Promise<boolean> {
    const isSure = await this.ask('cancel_order', 'discard', 'keep');
    if (isSure) await this.actions.cancelRecentOrder(order);
    return isSure;
  }

  /** Reopens the order, whose lines replace the bag. Returns `false` if the guest declines. */
  async modifyOrder(order: Order): Promise<boolean> {
    const { basket } = this.state();
    const mustAsk = CoreEnvironment.alwaysNotifyOnModifyOrder || (!!basket && basket.getTotalProducts() !== 0);
    if (mustAsk && !(await this.ask('modify_order', 'buttonLabel', 'closeButton'))) return false;
    await this.actions.modifyRecentOrder(order);
    await this.actions.refreshBasket();
    return true;
  }

  /**
   * Asks for a name and saves the order as a favourite; `null` if the guest cancels. `words` override texts of the
   * dialog.
   */
  async favoriteThisOrder(order: Order, words: Question = {}): Promise<FavoriteOrder | null> {
    const isNamed = await askGuest(this.actions, {
      title: this.text('Alert_Action.open_fav_alert.title'),
      text: this.text('Alert_Action.open_fav_alert.description'),
      button: this.text('Alert_Action.open_fav_alert.buttonLabel'),
      closeButton: this.text('Common.Labels.changed_my_mind'),
      hasFormField: true,
      ionAlert: false,
      ...words,
    });
    return isNamed ? this.addToFavorite(order) : null;
  }

  /** Saves the order under the name that the guest typed. When it rejects, the failure was already shown. */
  async addToFavorite(order: Order): Promise<FavoriteOrder> {
    const name = this.state().favoriteName ?? '';
    // Names may repeat, so find the new favourite by its id. After a sign-out, nothing more is done or shown.
    await this.session.whileSignedIn(() => this.actions.getFavoriteOrders().catch(() => undefined));
    const before = new Set(this.state().favoriteOrders?.map(({ id }) => id));
    try {
      const { payload: favorites } = await this.actions.addFavoriteOrder(order, name);
      const added = favorites.filter((favorite) => favorite.name === name && !before.has(favorite.id)).at(-1);
      const favorite = added ?? new FavoriteOrder({ name, vendorid: order.vendorid, products: order.products });
      this.favoriteChanged?.(favorite, true);
      return favorite;
    } catch (failure) {
      const names = unavailableNames(failure);
      if (names) this.alertFavError(this.unavailableText(names));
      throw failure;
    }
  }

  alertFavError(text: string): void {
    const title = this.text('Error.error_setting_fav');
    void tellGuest(this.actions, {
      title,
      text,
      isPlainText: true,
      button: this.text('Common.Labels.Ok'),
      ionAlert: true,
    });
  }

  /**
   * Asks, then removes a favourite. Returns whether it was removed. Shows a failed request before it rejects. Accepts a
   * name if only one favourite has it.
   */
  async deleteFavoriteOrder(favorite: FavoriteOrder | string, words: Question = {}): Promise<boolean> {
    const known = typeof favorite === 'string' ? this.favoriteNamed(favorite) : favorite;
    const isSure = await askGuest(this.actions, {
      title: this.text('Alert_Action.delete_fav_alert.title'),
      text: this.text('Alert_Action.delete_fav_alert.description'),
      button: this.text('Common.Labels.Remove'),
      closeButton: this.text('Common.Labels.changed_my_mind'),
      ...words,
    });
    if (!isSure) return false;
    try {
      await this.actions.deleteFavoriteOrder(known);
    } catch (failure) {
      void tellGuest(this.actions, { failure, button: 'Okay' });
      throw failure;
    }
    this.favoriteChanged?.(known, false);
    return true;
  }

  /** The favourite with the same content as the order. Always `undefined` if the settings disable this search. */
  findAssociatedFav(order: Order, favorites = this.state().favoriteOrders): FavoriteOrder | undefined {
    return CoreEnvironment.searchForAssociatedFavorite ? associatedFavorite(order, favorites) : undefined;
  }

  /** Reloads the member's orders and favourites; `force` ignores the cache. Returns `false` if either fails. */
  async doRefresh(force = false): Promise<boolean> {
    if (!this.state().authentication) return true;
    const lists = await Promise.allSettled([
      this.actions.getFavoriteOrders(force),
      this.actions.getRecentOrders(force),
    ]);
    const failures = lists.filter((list) => list.status === 'rejected');
    for (const { reason } of failures) this.logger.error('err: ', reason);
    return !failures.length;
  }

  /** Loads the menu of the chosen restaurant. */
  async fetchSelectedMenu(restaurant?: Restaurant | null): Promise<void> {
    if (restaurant) await this.actions.getMenuOfChosen(restaurant);
  }

  /** When the order is ready, or its final state. `withHandOff` usually adds a label, such as "Pickup Time". */
  timeTilReady(order: Order, withHandOff?: false): string;
  timeTilReady(order: Order, withHandOff: boolean): string | [string, string];
  timeTilReady(order: Order, withHandOff = false): string | [string, string] {
    return timeTilReady(order, withHandOff);
  }

  getHandoffType(order: Order): string {
    return this.text(HANDOFF_NAMES.order[order.deliverymode]);
  }

  findHandoffInstructions(order: Order): string | null {
    return handoffInstructions(order);
  }

  /** Whether to show the button that shares the guest's position. */
  canDisplayArrivalNotificationButton(order: Order, restaurant?: Restaurant | null): boolean {
    // A kiosk has a touch screen like a phone, but doesn't move.
    const isCarried = !!CoreEnvironment.isMobileApp || (!CoreEnvironment.isKiosk && this.platform.is('mobileweb'));
    return canShareArrival(order, restaurant, isCarried);
  }

  hiddenProduct(line: BasketProduct, restaurant?: Restaurant | null): boolean {
    return isHiddenLine(line, restaurant);
  }

  /** The text if an order can't be saved because of unavailable items. */
  protected unavailableText(names: string): string {
    return unavailableFailure([names]).message;
  }

  /** Called once after a favourite was added or removed, for brands that report it. */
  protected favoriteChanged?(favorite: FavoriteOrder, isAdded: boolean): void;

  private favoriteNamed(name: string): FavoriteOrder {
    const [favorite, another] = this.state().favoriteOrders?.filter((known) => known.name === name) ?? [];
    if (!favorite || another) throw new Error(`No favorite order is known by the name "${name}" alone.`);
    return favorite;
  }

  private ask(question: string, yes: string, no: string): Promise<boolean> {
    const text = (key: string) => this.text(`Alert_Action.${question}.${key}`);
    return askGuest(this.actions, {
      title: text('title'),
      subTitle: text('subtitle'),
      text: text('description'),
      button: text(yes),
      closeButton: text(no),
    });
  }

  private async apologize(failure: unknown): Promise<void> {
    await tellGuest(this.actions, { title: "We're Sorry", failure, button: 'Ok' });
  }

  // For other brands.
  getFullAddress(restaurant: Restaurant, basket: Basket): string {
    return basketAddress(restaurant, basket);
  }

  togglePopover(holder?: { popover: Popover } | null, content?: unknown): void {
    if (!holder || !content) return;
    if (holder.popover.isOpen()) holder.popover.close();
    else holder.popover.open(content);
  }

  /** The day on which the order is ready, or with `timeOnly` the time. */
  getDateForOrder(order: Order, timeOnly = false, restaurant = this.state().selectedLocation): string {
    if (timeOnly) return readyTime(order);
    const day = readyDay(order, restaurant ?? undefined);
    return day === 'Today' || day === 'Tomorrow' ? this.text(`Common.Labels.${day}`) : day;
  }
}

function unavailableLines(source: Order | FavoriteOrder): BasketProduct[] {
  if (source instanceof Order) return source.unavailableproducts ?? [];
  return source.products.filter(({ disabled }) => disabled);
}
