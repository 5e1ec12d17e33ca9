import { Injectable, Provider, inject } from '@angular/core';
import { FavoriteOrder } from '../../core/models/favorite-order.model';
import { Order } from '../../core/models/order.model';
import { OrderService } from '../../core/orders/order.service';
import { CustomAnalyticsService } from '../analytics/custom-analytics.service';
import { MParticleService } from '../analytics/mparticle.service';
import { RadarService } from '../shared/arrival/radar.service';

/** The brand names what keeps an order from becoming a favourite, and reports favourites wherever they are made or given up. */
@Injectable({ providedIn: 'root' })
export class CustomOrderService extends OrderService {
  private readonly customerData = inject(MParticleService);
  private readonly analytics = inject(CustomAnalyticsService);
  private readonly trips = inject(RadarService);

  /** Nobody is followed to food that is not made. */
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
    this.customerData.sendFavoriteOrderToMP(favorite, isAdded, favorite.name);
    this.analytics.favoriteEvent(isAdded ? 'favorite_add' : 'favorite_remove', favorite.name, 'order', page);
  }
}

/**
 * The pages of orders get it from their module, so that the first page of the app needn't carry it. A dialog stands outside of
 * them: a component that opens as one names it among its own `providers`.
 */
export const BrandOrders: Provider = { provide: OrderService, useExisting: CustomOrderService };
