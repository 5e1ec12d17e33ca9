import { Signal, computed, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Basket } from '../../../core/models/basket.model';
import { isOver } from '../../../core/models/order-status';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { canShareArrival } from '../../../core/orders/order-words';
import { Environment } from '../../settings/environment';
import { RadarService } from '../../shared/arrival/radar.service';

/**
 * In the phone app, shares the guest's trip to the restaurant. The trip starts when the order is known, or when the
 * guest returns to the app, because they may have allowed the location in the phone's settings.
 */
export function beginTrips(placed: Signal<Order | null>, sent: Signal<Basket | null>): void {
  if (!Environment.isMobileApp) return;
  const radar = inject(RadarService);
  const decide = async () => {
    const [order, basket] = [placed(), sent()];
    if (!order || !basket) return;
    const mayFollow = await radar.locationPermissionEnabled();
    if (!mayFollow || isOver(order) || !radar.validBasketState(basket)) radar.clearVars();
    else if (!radar.isOnWayTo(order)) await radar.startTrip(order);
  };
  const begin = () => void decide().catch((failure) => radar.logEvent('ERROR: no trip', String(failure)));
  const id = computed(() => sent() && placed()?.id);
  effect(() => {
    if (id()) untracked(begin);
  });
  inject(AppLifecycle).resume.pipe(takeUntilDestroyed()).subscribe(begin);
}

/** Whether the page of the order offers to share the location, also if the order has no data about the arrival. */
export function mayShowArrivalWidget(order: Order, restaurant: Restaurant | null, isOnPhone: boolean): boolean {
  if (isOver(order) || order.isDelivery()) return false;
  const isExpected = !order.inManualFireMode() && order.readytime && order.arrivalstatus;
  return !isExpected || restaurant?.utcoffset == null || canShareArrival(order, restaurant, isOnPhone);
}
