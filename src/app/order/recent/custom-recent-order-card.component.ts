/*
 * Shows one placed order, and opens itself again in a sheet for the details. Lines, costs and
 * address are computed from the order that was passed in, while the status and the arrival button
 * follow a second signal that a dialog refreshes on start. If that refresh fails, the passed order
 * stays in use, so the card has something to show at all times.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, linkedSignal } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { OloOrderingService } from '../../../core/api/olo-ordering.service';
import { costRows } from '../../../core/checkout/cost-rows';
import { HANDOFF_WORDS } from '../../../core/i18n/handoff-names';
import { addressLine } from '../../../core/models/address-line';
import { isOver } from '../../../core/models/order-status';
import { moreItemsLabel, handoffAddress, orderState, orderedLines } from '../../../core/orders/order-words';
import { RecentOrderCardBase } from '../../../core/orders/recent-order-card.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { GlobalModalService } from '../../../core/shell/global-modal.service';
import { LocationService } from '../../../core/shell/location.service';
import { modalCloser } from '../../../core/shell/modal-closer';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { PricePipe } from '../../../core/util/price.pipe';
import { CustomCurbsideNotificationsComponent } from '../../shared/arrival/custom-curbside-notifications.component';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { HeartComponent } from '../../shared/heart.component';
import { BrandOrders } from '../custom-order.service';
import { OrderButtonsComponent } from './order-buttons.component';
import { OrderLinesComponent } from './order-lines.component';

/** A placed order, as a tile or with all details. */
@Component({
  selector: 'app-custom-recent-order-card',
  templateUrl: './custom-recent-order-card.component.html',
  styleUrl: './order-card.css',
  imports: [
    BusyDirective,
    CloseButtonComponent,
    PricePipe,
    CustomCurbsideNotificationsComponent,
    HeartComponent,
    NgTemplateOutlet,
    OrderButtonsComponent,
    OrderLinesComponent,
    SvgIconComponent,
  ],
  providers: [BrandOrders],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomRecentOrderCardComponent extends RecentOrderCardBase implements OnInit {
  /** Whether to show all details instead of the tile. */
  readonly isModal = input(false);

  /**
   * Tells whether the card really sits in an Ionic modal, while isModal only selects the layout.
   * Without the optional flag, the injection would throw for a tile in a page.
   */
  protected readonly isDialog = !!inject(IonModalToken, { optional: true });
  protected readonly close = modalCloser();
  private readonly dialogs = inject(GlobalModalService);
  private readonly ordering = inject(OloOrderingService);
  private readonly directions = inject(LocationService);

  /** The order, which a dialog loads again, because a list of orders may be minutes old. */
  protected readonly current = linkedSignal(() => this.order());
  /**
   * Makes the imported function reachable from the template, which sees only members of the class.
   */
  protected readonly isOver = isOver;
  protected readonly productsList = computed(() => orderedLines(this.order()));
  /**
   * An order without lines gives an empty title instead of an error.
   */
  protected readonly title = computed(() => this.productsList()[0]?.name ?? '');
  protected readonly additionalItemsDisplay = computed(() => moreItemsLabel(this.productsList()));
  protected readonly orderTypeDisplay = computed(() => HANDOFF_WORDS.card[this.order().deliverymode]);
  /**
   * Reads the refreshed order, so the tag can change from "In Progress" to "Completed" after the
   * dialog has opened.
   */
  protected readonly status = computed(() => orderState(this.current()));
  protected readonly address = computed(() =>
    addressLine(handoffAddress(this.order(), this.selectedLocation() ?? undefined), { withBuilding: true }),
  );
  /**
   * Drops rows whose amount is 0 or missing, so a tip of 0 gets no row. A negative amount would
   * stay.
   */
  protected readonly costs = computed(() => costRows(this.order()).filter(({ amount }) => amount));
  /**
   * The label also tells which way the heart will switch, so it must follow the same favourite
   * signal as the heart's action.
   */
  protected readonly heartLabel = computed(() => {
    const favorite = this.favorite();
    if (favorite) return `Click to remove ${favorite.name} from favorite orders.`;
    return `Click to favorite your order with ${this.title()}.`;
  });
  /**
   * Both conditions use the refreshed order, so the button goes away if the reload finds that the
   * order is no longer in progress.
   */
  protected readonly canShareArrival = computed(() => {
    const order = this.current();
    const isUnderWay = order.status === 'In Progress';
    return isUnderWay && this.canDisplayArrivalNotificationButton(order, this.selectedLocation());
  });

  ngOnInit(): void {
    // Must run here and not in the constructor, because the required inputs have no value there
    // yet. Finished orders and cards outside a dialog cause no request.
    if (this.isDialog && !isOver(this.order())) void this.readAgain();
  }

  viewOrder(): void {
    void this.dialogs.addModal({
      modalOptions: {
        component: CustomRecentOrderCardComponent,
        componentProps: { order: this.order(), selectedLocation: this.selectedLocation(), isModal: true },
        cssClass: 'sheet',
        htmlAttributes: { 'aria-label': 'Order Details' },
      },
    });
  }

  protected openDirections(event: Event): void {
    event.preventDefault();
    this.directions.directionsClick(this.selectedLocation()!);
  }

  /** Loads the order again. After a failure, keeps the one from the list. */
  private async readAgain(): Promise<void> {
    // The catch turns a failure into the passed order, so this promise does not reject for a
    // failed request and ngOnInit need not wait for it.
    const order = await this.ordering.order(this.order(), this.authentication(), true).catch(() => this.order());
    // This value holds until the order input changes, which resets the linked signal to the new
    // input.
    this.current.set(order);
  }
}
