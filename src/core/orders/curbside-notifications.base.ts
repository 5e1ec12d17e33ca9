import { Directive, computed, inject, input, model, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { isWaitingForRelease, isOver } from '../models/order-status';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { GenericTrackingEvent } from '../state/event.models';

/** Reports the guest's arrival to the restaurant, and knows whether it was reported. */
@Directive()
export abstract class CurbsideNotificationsBase {
  readonly location = input<Restaurant | null>();
  /** The order. Updated when this component starts it in the kitchen. */
  readonly orderResponse = model<Order | null>();

  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  private readonly events = inject(EventStateActions);
  private readonly text = texts('Arrival_Notifications.error');

  /** Orders whose arrival this app has reported, also before a restart. */
  readonly orderList = toSignal(this.selectors.curbsideArrivalOrders, { requireSync: true });
  /** Id of the order whose arrival was reported on this page. */
  private readonly settled = signal('');

  readonly hasArrived = computed(() => {
    const order = this.orderResponse();
    if (!order || order.status === 'Canceled') return false;
    return (
      order.id === this.settled() ||
      this.orderList().some(({ oloid }) => oloid === order.oloid) ||
      order.arrivalstatus?.toLowerCase() === 'arrived' ||
      (order.inManualFireMode() && !isWaitingForRelease(order))
    );
  });

  /** Reports the arrival if needed. If that fails, asks the guest to call, and rejects. */
  async handleUserArrival(): Promise<void> {
    const order = this.orderResponse();
    if (!order || isOver(order) || this.hasArrived()) return;
    try {
      if (isWaitingForRelease(order)) await this.handleManualFireArrival(order);
      else await this.handleNonManualFireArrival(order);
    } catch (failure) {
      this.displayError(this.location() ?? order.restaurant);
      throw failure;
    }
    this.settled.set(order.id);
  }

  /**
   * Starts the order in the kitchen. If the guest is in a car, also reports the arrival, unless the start implies it.
   */
  async handleManualFireArrival(order: Order): Promise<void> {
    const answer = await this.actions.submitManualFire(order);
    this.orderResponse.set(new Order({ ...answer, restaurant: order.restaurant }));
    const isInCar = order.isCurbside() || order.isDriveThru();
    if (isInCar && !order.inManualFireMode() && !isOver(answer)) await this.handleNonManualFireArrival(order);
  }

  async handleNonManualFireArrival(order: Order): Promise<void> {
    if (order.arrivalstatus?.toLowerCase() === 'delivered') return;
    await this.actions.sendCurbsideArrivalEventToAPI(order);
    this.submitTrackingEvent('Curbside_Arrival', 'Ecommerce', 'Curbside Arrival', "I'm Here");
  }

  displayError(restaurant?: Restaurant | null): void {
    const telephone = restaurant?.telephone ?? '';
    const link = telephone && `<a class="link" href="tel:${telephone}">${telephone}</a>`;
    void tellGuest(this.actions, {
      title: this.text('heading'),
      text: `${this.text('description_pt1')} ${link} ${this.text('description_pt2')}`,
      button: 'Got It',
    });
  }

  submitTrackingEvent(event: string, category: string, action: string, label: string): void {
    this.events.genericEvent(new GenericTrackingEvent({ event, category, action, label }));
  }
}
