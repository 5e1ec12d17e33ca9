import { Injectable, Provider, inject } from '@angular/core';
import { FavoriteOrder } from '../../core/models/favorite-order.model';
import { Order } from '../../core/models/order.model';
import { OrderService } from '../../core/orders/order.service';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { RadarService } from '../shared/arrival/radar.service';

/** Names the unavailable items if an order can't become a favourite, and reports each added or removed favourite. */
@Injectable({ providedIn: 'root' })
export class CustomOrderService extends OrderService {
  private readonly customerData = inject(MParticleService);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly trips = inject(RadarService);

  /** Also ends the shared trip to the cancelled order. */
  override async cancelOrder(order: Order): Promise<boolean> {
    const isCancelled = await super.cancelOrder(order);
    if (isCancelled && this.trips.isOnWayTo(order)) void this.trips.cancelTrip();
    return isCancelled;
  }

  protected override unavailableText(names: string): string {
    return `The following items(s) are currently unavailable and are not able to be favorited at this time: ${names}`;
  }

  protected override favoriteChanged(favorite: FavoriteOrder, isAdded: boolean): void {
    const isNew = this.router.url.startsWith('/order/confirmation');
    const page = isNew ? 'Confirmation page' : 'Recent order page';
    void this.customerData.sendFavoriteOrderToMP(favorite, isAdded, favorite.name);
    this.analytics.favoriteEvent(isAdded ? 'favorite_add' : 'favorite_remove', favorite.name, 'order', page);
  }
}

/**
 * Provided by the module of the order pages, so that the first page doesn't load it. Components that open as a dialog
 * are outside this module, and need it in their own `providers`.
 */
export const BrandOrders: Provider = { provide: OrderService, useExisting: CustomOrderService };
