import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { exhaustMap } from 'rxjs';
import { OloOrderingService } from '../../../core/api/olo-ordering.service';
import { isOver } from '../../../core/models/order-status';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { CurbsideNotificationsBase } from '../../../core/orders/curbside-notifications.base';
import { canShareArrival, timeTilReady } from '../../../core/orders/order-words';
import { needsOnboarding } from '../../../core/shell/needs-onboarding';
import { PageVisit, PageWork } from '../../../core/shell/page-visit';
import { SeoService } from '../../../core/shell/seo.service';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { Environment } from '../../settings/environment';
import { CustomCurbsideNotificationsComponent } from '../../shared/arrival/custom-curbside-notifications.component';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { HANDOFF_GUIDES } from '../handoff-guides';

/** Reports the guest's arrival to the restaurant. The page is opened by a link in an e-mail. */
@Component({
  selector: 'app-custom-curbside-arrival-confirmation',
  templateUrl: './custom-curbside-arrival-confirmation.component.html',
  styleUrl: './custom-curbside-arrival-confirmation.component.css',
  imports: [
    CustomCurbsideNotificationsComponent,
    CustomFooterComponent,
    IonContent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomCurbsideArrivalConfirmationComponent extends CurbsideNotificationsBase {
  private readonly ordering = inject(OloOrderingService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly id = this.route.snapshot.paramMap.get('id') ?? '';

  /** Loads the order and reports the arrival, even if the guest leaves the page meanwhile. */
  protected readonly checkIn = new PageWork(new PageVisit(), exhaustMap);
  protected readonly isWaiting = computed(
    () => this.checkIn.isRunning() || (!this.orderResponse() && !this.checkIn.hasFailed()),
  );
  protected readonly selectedLocation = computed(() => this.orderResponse()?.restaurant ?? null);
  /** The final state of the order if the guest comes too late, otherwise `null`. */
  protected readonly end = computed(() => {
    const order = this.orderResponse();
    return order && isOver(order) && !this.hasArrived() ? timeTilReady(order, false) : null;
  });
  protected readonly orderMode = computed(() => this.orderResponse()?.deliverymode.replace('drivethru', 'drive-thru'));
  protected readonly guide = computed(() => HANDOFF_GUIDES[this.orderResponse()?.deliverymode ?? 'pickup'].arrived);
  private readonly deviceSettings = toSignal(this.selectors.mobileAppSettings);
  /** At the first start of the phone app there are no tabs yet, so the page needs a link to continue. */
  protected readonly isFirstStart = computed(() => !!Environment.isMobileApp && needsOnboarding(this.deviceSettings()));

  constructor() {
    super();
    this.submitTrackingEvent('Curbside_Arrival_email', 'Ecommerce', 'Curbside Arrival', 'OLO Email');
  }

  /** Reports the arrival again only if the last attempt has failed. */
  ionViewWillEnter(): void {
    this.seo.addSeoData(this.route);
    if (!this.orderResponse() || this.checkIn.hasFailed()) this.announce();
  }

  protected announce(): void {
    this.checkIn.begin(() => this.getOrderDetails(this.id));
  }

  async getOrderDetails(id: string): Promise<void> {
    this.orderResponse.set(await this.ordering.order(id, this.selectors.now().authentication, true));
    await this.handleUserArrival();
  }

  canDisplayArrivalNotificationButton(order: Order, restaurant: Restaurant): boolean {
    return !!Environment.isMobileApp && canShareArrival(order, restaurant, true);
  }
}
