import { Signal, computed, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Basket } from '../../../core/models/basket.model';
import { isOver } from '../../../core/models/order-status';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { mayArrive } from '../../../core/orders/order-words';
import { Environment } from '../../settings/environment';
import { RadarService } from '../../shared/arrival/radar.service';

/**
 * The way of a phone's owner to her food, on which the restaurant may see her come. It begins as soon as the order is known, or
 * when she comes back to the app: then she may have allowed it in the phone's settings.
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

/** Whether the page about the order offers to share the location. It also does so while nobody has said anything of an arrival. */
export function mayShowArrivalWidget(order: Order, restaurant: Restaurant | null, isOnPhone: boolean): boolean {
  if (isOver(order) || order.isDelivery()) return false;
  const isExpected = !order.inManualFireMode() && order.readytime && order.arrivalstatus;
  return !isExpected || restaurant?.utcoffset == null || mayArrive(order, restaurant, isOnPhone);
}
