import { Component, computed, effect, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { addressLine } from '../../../core/models/address-line';
import { isFetched, placeOf } from '../../../core/orders/order-words';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomCurbsideNotificationsComponent } from '../../shared/arrival/custom-curbside-notifications.component';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { NoticeComponent } from '../../shared/notice.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { CustomConfirmationFlowBase } from './custom-confirmation-flow.base';
import { FormatReadyTimePipe } from './format-ready-time.pipe';

interface Step {
  icon: string;
  text: string;
}

const AT_THE_COUNTER: Step[] = [
  { icon: 'store-24', text: 'Upon arrival, skip the line and meet us at the pick up counter.' },
  {
    icon: 'curbside-24',
    text: 'You may also join the drive-thru line and let us know that you are picking up an order.',
  },
];
const AT_THE_CAR: Step[] = [
  {
    icon: 'curbside-24',
    text: 'Find a marked or open parking space close to the restaurant and we’ll bring your order to you once ready.',
  },
  { icon: 'store-24', text: 'You may also come inside or join the drive-thru line to pick up your order.' },
];

/** On a kiosk she stands inside already. The names are those of texts in the table. */
const INSIDE: Step[] = [
  { icon: 'clock-24', text: 'Confirmation.dinein_instructions_text' },
  { icon: 'store-24', text: 'Confirmation.pickup_instruction3' },
];

/** Thanks for the order, and says when and where the food is to be had. */
@Component({
  selector: 'app-custom-confirmation-page',
  templateUrl: './custom-confirmation-page.component.html',
  styleUrl: './custom-confirmation-page.component.css',
  imports: [
    CostSummaryComponent,
    CustomBasketCardComponent,
    CustomCurbsideNotificationsComponent,
    CustomFooterComponent,
    CustomLoyaltySignupCardComponent,
    FormatReadyTimePipe,
    Ga4EventDirective,
    IonContent,
    NoticeComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomConfirmationPageComponent extends CustomConfirmationFlowBase {
  private readonly content = viewChild(IonContent);

  protected readonly isCanceled = computed(() => this.orderResponse()?.status === 'Canceled');
  /** There is food on its way. */
  protected readonly isExpected = computed(() => !this.isCanceled() && !this.isHeldBack());
  /** The guest comes to the restaurant for it. */
  protected readonly isFetched = computed(() => {
    const order = this.orderResponse();
    return !!order && isFetched(order);
  });
  /** Where there is little room, the time comes first and the greeting is there for the ear alone. */
  protected readonly greetingRoom = computed(() => {
    const order = this.orderResponse();
    if (this.isCanceled() || order?.isPickup()) return '';
    if (!this.authentication()) return 'unseen-small';
    return order?.isDriveThru() ? '' : 'unseen-narrow';
  });
  /** What the member earns comes when the food has been handed over. */
  protected readonly earnsZivar = computed(
    () => !!this.authentication() && this.isExpected() && (this.basket()?.total ?? 0) >= 1,
  );
  protected readonly isDineIn = computed(() => !!this.orderResponse()?.isDineIn());
  protected readonly steps = computed(() => {
    if (this.orderResponse()?.isCurbside()) return AT_THE_CAR;
    return this.environment.isKiosk ? INSIDE : AT_THE_COUNTER;
  });

  protected readonly timeLabel = computed(() => {
    const order = this.orderResponse();
    if (order?.isDelivery()) return 'Common.Labels.Estimated_Delivery_Time';
    return order?.inASAPMode() ? 'Common.Labels.Estimated_Ready_Time' : 'Common.Labels.scheduled_pickup_time';
  });
  protected readonly placeLabel = computed(() => {
    if (this.isDineIn()) return 'Confirmation.dinein_location';
    return this.isFetched() ? 'Confirmation.pickup_location' : 'Confirmation.delivery_address';
  });
  protected readonly arrivalText = computed(() => {
    const order = this.orderResponse();
    if (order?.isDelivery()) return 'Order.confirmation_delivery_instructions';
    const comesIn = order?.isInStorePickup() || order?.isDriveThru();
    return comesIn ? 'Order.arrival_come_inside_or_drivethru' : 'Order.arrivel_park_near_restaurant';
  });
  protected readonly address = computed(() => {
    const order = this.orderResponse();
    return order ? addressLine(placeOf(order), { withBuilding: true }) : '';
  });

  constructor() {
    super();
    // Whoever reads the receipt further down must hear of it too.
    effect(() => this.isHeldBack() && void this.content()?.scrollToTop(300));
  }
}
