import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { BasketProduct } from '../models/basket-product.model';
import { Basket } from '../models/basket.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { OrderActionsBase } from './order-actions.base';
import {
  basketAddress,
  handoffInstructions,
  isHiddenLine,
  mayArrive,
  readyDay,
  readyTime,
  timeTilReady,
} from './order-words';

interface Popover {
  isOpen(): boolean;
  open(content: unknown): void;
  close(): void;
}

/**
 * Everything about orders that were placed or kept, in layers: reordering, what can still be done with an order, and here how
 * it is spoken of. The words themselves are in `order-words.ts`; those that need the table of texts are put together here.
 */
@Injectable({ providedIn: 'root' })
export class OrderService extends OrderActionsBase {
  private readonly platform = inject(Platform);

  /** When the order will be ready, or what became of it; `withHandOff` adds how it is handed over, as a pair. */
  timeTilReady(order: Order, withHandOff?: false): string;
  timeTilReady(order: Order, withHandOff: boolean): string | [string, string];
  timeTilReady(order: Order, withHandOff = false): string | [string, string] {
    return timeTilReady(order, withHandOff);
  }

  /** The day on which the order is ready, or with `timeOnly` the hour. */
  getDateForOrder(order: Order, timeOnly = false, restaurant = this.state().selectedLocation): string {
    if (timeOnly) return readyTime(order);
    const day = readyDay(order, restaurant ?? undefined);
    return day === 'Today' || day === 'Tomorrow' ? this.text(`Common.Labels.${day}`) : day;
  }

  getHandoffType(order: Order): string {
    if (order.isDineIn()) return this.text('Common.Labels.DineIn');
    let mode = 'delivery';
    if (order.isInStorePickup()) mode = 'pickup';
    else if (order.isCurbside()) mode = 'curbside';
    else if (order.isDriveThru()) mode = 'drive_thru';
    return this.text(`Order.handoff_options.${mode}`);
  }

  findHandoffInstructions(order: Order): string | null {
    return handoffInstructions(order);
  }

  /** Whether the control with which a guest shares where she is may show. */
  canDisplayArrivalNotificationButton(order: Order, restaurant?: Restaurant | null): boolean {
    // A kiosk has a touch screen like a phone, but it is already there.
    const isCarried = !!CoreEnvironment.isMobileApp || (!CoreEnvironment.isKiosk && this.platform.is('mobileweb'));
    return mayArrive(order, restaurant, isCarried);
  }

  hiddenProduct(line: BasketProduct, restaurant?: Restaurant | null): boolean {
    return isHiddenLine(line, restaurant);
  }

  // For other brands.

  getFullAddress(restaurant: Restaurant, basket: Basket): string {
    return basketAddress(restaurant, basket);
  }

  togglePopover(holder?: { popover: Popover } | null, content?: unknown): void {
    if (!holder || !content) return;
    if (holder.popover.isOpen()) holder.popover.close();
    else holder.popover.open(content);
  }
}
