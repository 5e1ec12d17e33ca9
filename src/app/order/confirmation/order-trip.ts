import { Signal, computed, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Basket } from '../../../core/models/basket.model';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { isOver, mayArrive } from '../../../core/orders/order-words';
import { Environment } from '../../settings/environment';
import { RadarService } from '../../shared/arrival/radar.service';

/**
 * The way of a phone's owner to her food, on which the restaurant may see her come. It begins as soon as the order is known, or
 * when she comes back to the app: then she may have allowed it in the phone's settings.
 */
export class OrderTrip {
  private readonly radar = inject(RadarService);

  constructor(
    private readonly order: Signal<Order | null>,
    private readonly basket: Signal<Basket | null>,
  ) {
    if (!Environment.isMobileApp) return;
    const id = computed(() => basket() && order()?.id);
    effect(() => {
      if (id()) untracked(() => this.begin());
    });
    inject(AppLifecycle)
      .resume.pipe(takeUntilDestroyed())
      .subscribe(() => this.begin());
  }

  /** Only the way to this order: she may be on another one. */
  async cancel(): Promise<void> {
    if (this.isUnderWay()) await this.radar.cancelTrip();
  }

  private begin(): void {
    this.decide().catch((failure) => this.radar.logEvent('ERROR: no trip', String(failure)));
  }

  private async decide(): Promise<void> {
    const [order, basket] = [this.order(), this.basket()];
    if (!order || !basket) return;
    const mayFollow = await this.radar.locationPermissionEnabled();
    if (!mayFollow || isOver(order) || !this.radar.validBasketState(basket)) this.radar.clearVars();
    else if (!this.isUnderWay()) await this.radar.startTrip(order);
  }

  private isUnderWay(): boolean {
    return this.radar.getTripInProgress() && this.radar.currentTripID === this.order()?.oloid;
  }
}

/** Whether the page about the order offers to share the location. It also does so while nobody has said anything of an arrival. */
export function mayShowArrivalWidget(order: Order, restaurant: Restaurant | null, isOnPhone: boolean): boolean {
  if (isOver(order) || order.isDelivery()) return false;
  const isExpected = !order.inManualFireMode() && order.readytime && order.arrivalstatus;
  return !isExpected || restaurant?.utcoffset == null || mayArrive(order, restaurant, isOnPhone);
}
