import { Question, askGuest, tellGuest } from '../facade/alerts';
import { unavailableNames } from '../facade/missing-items';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { associatedFavorite } from './associated-favorite';
import { OrderReorderBase } from './order-reorder.base';

/** Second layer of `OrderService`: what can still be done with a placed order, and the member's lists. */
export abstract class OrderActionsBase extends OrderReorderBase {
  private readonly logger = new Logger('OrderService');

  /** Cancels the order if the guest is sure, and tells whether that was done. Fails when the platform refuses. */
  async cancelOrder(order: Order): Promise<boolean> {
    const isSure = await this.ask('cancel_order', 'discard', 'keep');
    return isSure && !!(await this.actions.cancelRecentOrder(order));
  }

  /** Opens the order again: its lines take the place of the bag. Tells whether that was done. */
  async modifyOrder(order: Order): Promise<boolean> {
    const { basket } = this.state();
    const mustAsk = CoreEnvironment.alwaysNotifyOnModifyOrder || (!!basket && basket.getTotalProducts() !== 0);
    if (mustAsk && !(await this.ask('modify_order', 'buttonLabel', 'closeButton'))) return false;
    await this.actions.modifyRecentOrder(order);
    await this.actions.refreshBasket();
    return true;
  }

  /** Asks for a name and keeps the order under it; nothing when the guest thinks better of it. `words` replace those of the question. */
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

  /** Keeps the order under the name that the guest has typed. When it fails, she has been told why. */
  async addToFavorite(order: Order): Promise<FavoriteOrder> {
    const name = this.state().favoriteName ?? '';
    // Names may repeat: what the list didn't hold before is the new one.
    await this.actions.getFavoriteOrders().catch(() => undefined);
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
   * Gives a favourite up if the guest is sure, and tells whether that was done. When it fails, she has been told why. A name will
   * do where only one has it.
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

  /** The favourite that this order is. A heart follows the list that it is given. */
  findAssociatedFav(order: Order, favorites = this.state().favoriteOrders): FavoriteOrder | undefined {
    return CoreEnvironment.searchForAssociatedFavorite ? associatedFavorite(order, favorites) : undefined;
  }

  /** Reads the member's orders and favourites again, with `force` past the cache. Tells whether both have come. */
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

  /** Has the menu of the chosen restaurant at hand. */
  async fetchSelectedMenu(restaurant?: Restaurant | null): Promise<void> {
    if (restaurant) await this.actions.getMenuOfChosen(restaurant);
  }

  /** The words for an order that can't be kept, since these items of it are not to be had. */
  protected unavailableText(names: string): string {
    return `${names} is currently unavailable.`;
  }

  /** For a brand that wants to hear of each favourite that was made or given up, once, and when it is certain. */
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
}
