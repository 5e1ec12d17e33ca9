import { Injectable, inject } from '@angular/core';
import { Order } from '../models/order.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Modals } from '../shell/modals';
import { ModalOptions } from '../shell/responsive-modal-options.model';
import { ScreenLoader } from '../shell/screen-loader';
import { Clock } from '../util/clock.service';
import { zonedTime } from '../util/date';

const orderDetails = () => import('./core-order-details.component').then((file) => file.CoreOrderDetailsComponent);

/** Filters recent orders, and opens one in a dialog. */
@Injectable({ providedIn: 'root' })
export class RecentService {
  private readonly clock = inject(Clock);
  private readonly modals = new Modals();

  /** Removes too old orders. Returns `undefined` if there is no list. */
  checkOldestSupportedDay<T extends Order[] | null | undefined>(orders: T): T {
    const oldest = this.clock.getNow().subtract(CoreEnvironment.recentOrdersDays ?? 90, 'day');
    return orders?.filter(({ timeplaced }) => zonedTime(timeplaced)?.isAfter(oldest)) as T;
  }

  /** Resolves when the dialog is closed. Brands can pass their own `screen`. */
  async openOrderDetailsModal(
    id: Order['id'],
    screen: ScreenLoader = orderDetails,
    overrides: ModalOptions = {},
  ): Promise<void> {
    const props = { isModalView: true, id };
    await this.modals.ask(screen, { label: 'Order Details', cssClass: 'order-details', props, overrides });
  }
}
