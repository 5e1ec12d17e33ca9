import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Order } from '../models/order.model';
import { CoreEnvironment } from '../settings/core-environment';
import { askGuest } from '../shell/ask-guest';
import { GlobalService } from '../shell/global.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** What can still be done with a placed order, and how screens speak of it. */
@Injectable({ providedIn: 'root' })
export class OrderService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly global = inject(GlobalService);
  private readonly translate = inject(TranslateService);

  /** Cancels the order if the guest is sure, and tells whether that was done. Fails when the platform refuses. */
  async cancelOrder(order: Order): Promise<boolean> {
    const isSure = await this.ask('cancel_order', 'discard', 'keep');
    return isSure && !!(await this.actions.cancelRecentOrder(order));
  }

  /** Opens the order again: its lines take the place of the bag. Tells whether that was done. */
  async modifyOrder(order: Order): Promise<boolean> {
    const { basket } = this.state();
    const mustAsk = CoreEnvironment.alwaysNotifyOnModifyOrder || (!!basket && basket.getTotalProducts() !== 0);
    if (mustAsk && !(await this.ask('modify_order', 'buttonLabel', 'closeButton'))) return false;
    await this.actions.modifyRecentOrder(order);
    await this.actions.refreshBasket();
    return true;
  }

  /** When the order will be ready, or what became of it; `withHandOff` adds how it is handed over, as a pair. */
  timeTilReady(order: Order, withHandOff?: false): string;
  timeTilReady(order: Order, withHandOff: boolean): string | [string, string];
  timeTilReady(order: Order, withHandOff = false): string | [string, string] {
    if (order.status === 'Canceled') return 'Canceled';
    if (order.status === 'Completed') return order.isDispatch() ? 'Delivered' : 'Picked Up';
    const label = this.global.getWaitTimeLabel(this.translate, order, true);
    return withHandOff ? label : label[1];
  }

  getHandoffType(order: Order): string {
    let mode = 'delivery';
    if (order.isInStorePickup()) mode = 'pickup';
    else if (order.isCurbside()) mode = 'curbside';
    else if (order.isDriveThru()) mode = 'drive_thru';
    return this.translate.instant(`Order.handoff_options.${mode}`) as string;
  }

  /** The restaurant's own, or the brand's for a restaurant that has none at all. */
  findHandoffInstructions(order: Order): string | null {
    const labels = order.restaurant?.labels;
    if (labels?.length) {
      const fits = (key: string) =>
        key.includes(order.deliverymode) &&
        key.includes('instructions') &&
        (order.isCurbside() || !key.includes('curbside'));
      return labels.find(({ key }) => fits(key))?.value ?? null;
    }
    const { defaultCurbsideMessage, defaultDispatchMessage, defaultPickupMessage } = CoreEnvironment;
    const other = order.isDispatch() ? defaultDispatchMessage : defaultPickupMessage;
    return (order.isCurbside() ? defaultCurbsideMessage : other) ?? null;
  }

  private ask(question: string, yes: string, no: string): Promise<boolean> {
    const text = (key: string) => this.translate.instant(`Alert_Action.${question}.${key}`) as string;
    return askGuest(this.actions, {
      title: text('title'),
      subTitle: text('subtitle'),
      description: [text('description')],
      button: text(yes),
      closeButton: text(no),
    });
  }
}
