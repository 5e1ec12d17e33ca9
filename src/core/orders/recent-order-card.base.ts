import { Directive, computed, inject, input, linkedSignal, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { askGuest } from '../facade/alerts';
import { texts } from '../i18n/texts';
import { BasketProduct } from '../models/basket-product.model';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Saving } from '../shell/saving';
import { waitTimeText } from '../shell/wait-time-label';
import { MemberOrderBase } from './member-order.base';
import { optionsSentence } from './order-words';
import { RecentService } from './recent.service';

/** What a member can do with one placed order: order it again, keep it as a favourite, look at it, change or cancel it. */
@Directive()
export abstract class RecentOrderCardBase extends MemberOrderBase {
  readonly order = input.required<Order>();
  /** Where it was ordered. */
  readonly selectedLocation = input<Restaurant | null>();

  // For the templates of brands.
  readonly selectedMenu = input<Menu | null>();
  readonly isFavoriteTab = input(false);
  readonly detailMode = input(false);
  readonly compactMode = input(false);

  readonly cancelled = output<void>();
  readonly modified = output<void>();
  /** The page is to show the order's details. */
  readonly viewOrderDetails = output<void>();

  protected readonly environment = CoreEnvironment;
  private readonly recents = inject(RecentService);
  private readonly text = texts();

  private readonly favoriteLocations = toSignal(this.selectors.favoriteLocations, { requireSync: true });

  /** The restaurant is a favourite, or is about to be one. */
  readonly locationFavorited = linkedSignal(() => {
    const id = this.selectedLocation()?.id;
    return !!this.favoriteLocations()?.some((restaurant) => restaurant.id === id);
  });
  readonly waitTimeLabel = computed(() => waitTimeText(this.order()));
  /** The way to the bag, from the tap to its end. */
  readonly recentBusy = new Saving();

  /** Orders the same again. */
  createBasketFromOrder(order: Order): void {
    void this.recentBusy.run(() => this.orders.reorder(order));
  }

  async cancelOrder(order: Order): Promise<void> {
    if (await this.isDone(this.orders.cancelOrder(order))) this.cancelled.emit();
  }

  async modifyOrder(order: Order): Promise<void> {
    if (!(await this.isDone(this.orders.modifyOrder(order)))) return;
    this.modified.emit();
    await this.router.navigateByUrl('/order/my-bag');
  }

  /** The heart of the restaurant changes at once, and back again when the platform refuses. */
  async toggleFavoriteLocaton(restaurant: Restaurant): Promise<void> {
    const wasFavorite = this.locationFavorited();
    if (!wasFavorite && CoreEnvironment.singleFavoriteOnly && !(await this.confirmNewFavorite(restaurant))) return;
    this.locationFavorited.set(!wasFavorite);
    const change = wasFavorite
      ? this.actions.deleteFavoriteLocation(restaurant)
      : this.actions.addFavoriteLocation(restaurant);
    await change.catch(() => this.locationFavorited.set(wasFavorite));
  }

  viewDetails(): void {
    if (CoreEnvironment.showOrderDetailsInModal) this.viewOrderDetails.emit();
    else void this.router.navigate(['/order/recent/order-details', this.order().id]);
  }

  openOrderDetailsModal(): Promise<void> {
    return this.recents.openOrderDetailsModal(this.order().id);
  }

  hiddenProduct(line: BasketProduct): boolean {
    return this.orders.hiddenProduct(line, this.order().restaurant);
  }

  getModsAndAddOns(line: BasketProduct): string {
    return this.hiddenProduct(line) ? '' : optionsSentence(line);
  }

  canDisplayArrivalNotificationButton(order: Order, restaurant?: Restaurant | null): boolean {
    return this.orders.canDisplayArrivalNotificationButton(order, restaurant);
  }

  private confirmNewFavorite({ name: location }: Restaurant): Promise<boolean> {
    return askGuest(this.actions, {
      title: this.text('Location.favorite_location'),
      text: this.text('Alert_Action.update_fav_location_single_location', { location }),
      button: this.text('Common.Labels.Confirm'),
      closeButton: this.text('Common.Labels.Cancel'),
    });
  }
}
