import { Directive, Signal, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { Question, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Order } from '../models/order.model';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { OrderService } from './order.service';

/** First layer of whatever shows one placed order, from its card to its confirmation: its heart, and what can still be changed. */
@Directive()
export abstract class MemberOrderBase {
  abstract readonly order: Signal<Order | null>;

  protected readonly orders = inject(OrderService);
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly router = inject(Router);

  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  private readonly favoriteOrders = toSignal(this.selectors.favoriteOrders, { requireSync: true });

  /** The favourite that this order is, wherever it was made or given up. */
  readonly favorite = computed(() => {
    const order = this.order();
    return order ? this.orders.findAssociatedFav(order, this.favoriteOrders()) : undefined;
  });
  readonly isFavorite = computed(() => !!this.favorite());
  /** As long as nobody knows the favourites, a tap on the heart might make a second one of the same. */
  readonly knowsFavorites = computed(() => !!this.favoriteOrders());

  /** From the tap on the heart until the favourites have changed. Whoever it fails for has been told why. */
  readonly favoring = new Saving();

  async handleFavorite(order: Order): Promise<void> {
    const favorite = this.favorite();
    await this.favoring.run(() =>
      favorite
        ? this.orders.deleteFavoriteOrder(favorite, this.removalWords())
        : this.orders.favoriteThisOrder(order, this.favoriteWords()),
    );
  }

  /** What a page asks in words of its own when the order becomes a favourite, and when it shall be none any more. */
  protected favoriteWords(): Question {
    return {};
  }

  protected removalWords(): Question {
    return {};
  }

  /** Whether the order was cancelled or taken back. When the platform refuses, the guest hears it. */
  protected async isDone(change: Promise<boolean>): Promise<boolean> {
    try {
      return await change;
    } catch (failure) {
      void tellGuest(this.actions, { failure });
      return false;
    }
  }
}
