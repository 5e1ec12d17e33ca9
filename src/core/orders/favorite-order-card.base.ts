import { Directive, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BasketProduct } from '../models/basket-product.model';
import { FavoriteOrder } from '../models/favorite-order.model';
import { Restaurant } from '../models/restaurant.model';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { optionsSentence } from './order-words';
import { OrderService } from './order.service';

/** A favourite order, which the member can reorder or remove. */
@Directive()
export abstract class FavoriteOrderCardBase {
  readonly favoriteOrder = input.required<FavoriteOrder>();
  /** The restaurant of the order. */
  readonly storeInfo = input<Restaurant | null>();

  protected readonly orders = inject(OrderService);
  private readonly selectors = inject(AppStateSelectors);

  readonly selectedLocation = toSignal(this.selectors.selectedLocation, { requireSync: true });
  readonly selectedMenu = toSignal(this.selectors.selectedMenu, { requireSync: true });
  /** Progress of the reorder. */
  readonly recentBusy = new Saving();
  /** Progress of the removal. */
  readonly removal = new Saving();

  createBasketFromOrder(): void {
    void this.recentBusy.run(() => this.orders.reorder(this.favoriteOrder()));
  }

  /** Asks, then removes the favourite. Returns whether it was removed. Failures are already shown. */
  async deleteFavoriteOrder(): Promise<boolean> {
    let isGone = false;
    await this.removal.run(async () => (isGone = await this.orders.deleteFavoriteOrder(this.favoriteOrder())));
    return isGone;
  }

  hiddenProduct(line: BasketProduct): boolean {
    return this.orders.hiddenProduct(line, this.selectedLocation() ?? this.favoriteOrder().restaurant);
  }

  getModsAndAddOns(line: BasketProduct): string {
    return this.hiddenProduct(line) ? '' : optionsSentence(line);
  }

  // For other brands.

  readonly saved = input(false);
  readonly isFavoriteTab = input(false);
}
