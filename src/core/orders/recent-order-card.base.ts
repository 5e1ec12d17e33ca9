import { Directive, computed, inject, input, linkedSignal, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BasketProduct } from '../models/basket-product.model';
import { Menu } from '../models/menu.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { restaurantHeart } from '../shell/restaurant-heart';
import { Saving } from '../shell/saving';
import { waitTimeText } from '../shell/wait-time-label';
import { MemberOrderBase } from './member-order.base';
import { optionsSentence } from './order-words';
import { RecentService } from './recent.service';

/** A placed order, which the guest can reorder, view, change or cancel. Members can also save it as a favourite. */
@Directive()
export abstract class RecentOrderCardBase extends MemberOrderBase {
  readonly order = input.required<Order>();
  /** The restaurant of the order. */
  readonly selectedLocation = input<Restaurant | null>();

  readonly cancelled = output<void>();
  readonly modified = output<void>();
  /** Asks the page to show the order's details. */
  readonly viewOrderDetails = output<void>();

  protected readonly environment = CoreEnvironment;
  private readonly recents = inject(RecentService);
  private readonly tapHeart = restaurantHeart();

  private readonly favoriteLocations = toSignal(this.selectors.favoriteLocations, { requireSync: true });

  /** Whether the heart of the restaurant is filled. */
  readonly locationFavorited = linkedSignal(() => {
    const id = this.selectedLocation()?.id;
    return !!this.favoriteLocations()?.some((restaurant) => restaurant.id === id);
  });
  readonly waitTimeLabel = computed(() => waitTimeText(this.order()));
  /** Progress of the reorder. */
  readonly recentBusy = new Saving();

  createBasketFromOrder(order: Order): void {
    void this.recentBusy.run(() => this.orders.reorder(order));
  }

  async cancelOrder(order: Order): Promise<void> {
    if (await this.tryChange(this.orders.cancelOrder(order))) this.cancelled.emit();
  }

  async modifyOrder(order: Order): Promise<void> {
    if (!(await this.tryChange(this.orders.modifyOrder(order)))) return;
    this.modified.emit();
    await this.router.navigateByUrl('/order/my-bag');
  }

  async toggleFavoriteLocaton(restaurant: Restaurant): Promise<void> {
    const heart = this.locationFavorited;
    await this.tapHeart(restaurant, { heart, isAdded: !heart() });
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

  // For other brands.

  readonly selectedMenu = input<Menu | null>();
  readonly isFavoriteTab = input(false);
  readonly detailMode = input(false);
  readonly compactMode = input(false);
}
