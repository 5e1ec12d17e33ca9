import { Directive, Signal, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { Question, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Order } from '../models/order.model';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { OrderService } from './order.service';

/** Base of an order's card, details and confirmation: its heart, cancelling and changing. */
@Directive()
export abstract class MemberOrderBase {
  abstract readonly order: Signal<Order | null>;

  protected readonly orders = inject(OrderService);
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly router = inject(Router);

  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  private readonly favoriteOrders = toSignal(this.selectors.favoriteOrders, { requireSync: true });

  /** The favourite with the same content as this order, if any. */
  readonly favorite = computed(() => {
    const order = this.order();
    return order ? this.orders.findAssociatedFav(order, this.favoriteOrders()) : undefined;
  });
  readonly isFavorite = computed(() => !!this.favorite());
  /** Whether the favourites are loaded. Before that, a new one could be a duplicate. */
  readonly hasLoadedFavorites = computed(() => !!this.favoriteOrders());

  /** Progress of a change by the heart. Failures are already shown. */
  readonly favoriteSaving = new Saving();

  async handleFavorite(order: Order): Promise<void> {
    await this.favoriteSaving.run(async () => {
      const favorite = this.favorite();
      if (favorite) return this.orders.deleteFavoriteOrder(favorite, this.removalWords());
      if (!this.hasLoadedFavorites())
        await this.actions.getFavoriteOrders().catch((failure) => void tellGuest(this.actions, { failure }));
      const isNew = this.hasLoadedFavorites() && !this.isFavorite();
      return isNew && this.orders.favoriteThisOrder(order, this.favoriteWords());
    });
  }

  /** Texts that a page overrides in the dialogs for adding and removing a favourite. */
  protected favoriteWords(): Question {
    return {};
  }

  protected removalWords(): Question {
    return {};
  }

  /** Returns whether the order was cancelled or reopened. Shows a failure to the guest. */
  protected async tryChange(change: Promise<boolean>): Promise<boolean> {
    try {
      return await change;
    } catch (failure) {
      void tellGuest(this.actions, { failure });
      return false;
    }
  }
}
