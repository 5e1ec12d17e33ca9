import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../../core/analytics/ga4-event.directive';
import { MemberSession } from '../../../core/api/member-session.service';
import { OrderConfirmationBase } from '../../../core/checkout/order-confirmation.base';
import { Question, tellGuest } from '../../../core/facade/alerts';
import { addressLine } from '../../../core/models/address-line';
import { FederationProvider } from '../../../core/models/federation-provider';
import { isWaitingForRelease } from '../../../core/models/order-status';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { handoffAddress } from '../../../core/orders/order-words';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { AppReview } from '../../../core/shell/review/app-review.service';
import { Saving } from '../../../core/shell/saving';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { isHandled } from '../../../core/util/handled-failure';
import { RELOAD } from '../../../punchh/punchh-api.service';
import { Environment } from '../../settings/environment';
import { CustomCurbsideNotificationsComponent } from '../../shared/arrival/custom-curbside-notifications.component';
import { KeepFocusDirective } from '../../shared/keep-focus.directive';
import { CustomLoyaltySignupCardComponent } from '../../shared/loyalty-signup-card/custom-loyalty-signup-card.component';
import { NoticeComponent } from '../../shared/notice.component';
import { restOfPage } from '../../shared/rest-of-page';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { SocialSignIn } from '../../shared/social-sign-in.service';
import { CustomFooterComponent } from '../../shell/custom-footer.component';
import { CustomBasketCardComponent } from '../basket-card/custom-basket-card.component';
import { CostSummaryComponent } from '../cost-summary/cost-summary.component';
import { HANDOFF_GUIDES } from '../handoff-guides';
import { FormatReadyTimePipe } from './format-ready-time.pipe';
import { beginTrips, mayShowArrivalWidget } from './order-trip';

const reviewDialog = () =>
  import('../../shared/app-review-modal/app-review-modal.component').then((file) => file.AppReviewModalComponent);

/** Confirms the order: when and where the guest gets the food, and what they can still do with the order. */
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
    KeepFocusDirective,
    NoticeComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomConfirmationPageComponent extends OrderConfirmationBase {
  override readonly environment = Environment;

  private readonly session = inject(MemberSession);
  private readonly platform = inject(Platform);
  private readonly nativeShell = inject(NativeShellService);
  private readonly social = inject(SocialSignIn);
  private readonly reviews = inject(AppReview);
  private readonly rewards = inject(PunchhHelperService);
  private readonly content = viewChild(IonContent);
  protected readonly hasRest = restOfPage();

  /** Whether the member has closed the line about points. The next visit shows the line again. */
  readonly hideLoyaltyHeadline = signal(false);
  protected readonly canceling = new Saving();
  readonly isInLoyalty = computed(() => !!this.authentication() && this.rewards.isUserEligibleForRewardsProgram());

  protected readonly isCanceled = computed(() => this.orderResponse()?.status === 'Canceled');
  /** Whether the food won't be prepared. */
  protected readonly hasNoFood = computed(() => this.isCanceled() || this.missed() === 'given up');
  /** Whether the food is or will be prepared, as far as the app knows. */
  protected readonly isExpected = computed(() => !this.isCanceled() && !this.missed());
  /** The class that hides some greetings on small screens, except for screen readers, so that the time comes first. */
  protected readonly greetingClass = computed(() => {
    const order = this.orderResponse();
    if (this.hasNoFood() || order?.isPickup()) return '';
    if (!this.authentication()) return 'unseen-small';
    return order?.isDriveThru() ? '' : 'unseen-narrow';
  });
  /** Whether the member earns points, which are added after the food is handed over. */
  protected readonly earnsZivar = computed(
    () => !!this.authentication() && this.isExpected() && (this.basket()?.total ?? 0) >= 1,
  );
  protected readonly isDineIn = computed(() => !!this.orderResponse()?.isDineIn());
  protected readonly guide = computed(() => HANDOFF_GUIDES[this.orderResponse()?.deliverymode ?? 'pickup']);
  protected readonly steps = computed(() => {
    const { steps, kioskSteps } = this.guide();
    return (this.environment.isKiosk && kioskSteps) || steps;
  });

  protected readonly timeLabel = computed(() => {
    const order = this.orderResponse();
    if (order?.isDelivery()) return 'Common.Labels.Estimated_Delivery_Time';
    return order?.inASAPMode() ? 'Common.Labels.Estimated_Ready_Time' : 'Common.Labels.scheduled_pickup_time';
  });
  protected readonly address = computed(() => {
    const order = this.orderResponse();
    return order ? addressLine(handoffAddress(order), { withBuilding: true }) : '';
  });

  constructor() {
    super();
    beginTrips(this.orderResponse, this.basket);
    // The message about a missed order is at the top of the page.
    effect(() => this.missed() && void this.content()?.scrollToTop(300));
    // Don't ask for a review while the order waits for its release, or after the release has failed.
    const receivedOrderId = computed(() => {
      const order = this.orderResponse();
      return !!order && this.isExpected() && !isWaitingForRelease(order) && order.id;
    });
    effect(() => receivedOrderId() && untracked(() => void this.reviews.initReviewProcess(reviewDialog)));
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.hideLoyaltyHeadline.set(false);
    this.readBalance();
  }

  async cancelOrder(order: Order): Promise<void> {
    await this.canceling.run(() => this.cancel(order));
  }

  /** Puts the order back into the bag to change it. */
  async modifyOrder(order: Order): Promise<void> {
    try {
      if (await this.orders.modifyOrder(order)) await this.router.navigateByUrl('/order/my-bag');
    } catch (failure) {
      void tellGuest(this.actions, { failure });
    }
  }

  canDisplayArrivalNotificationButton(order: Order, restaurant: Restaurant | null): boolean {
    if (Environment.isKiosk) return false; // The guest is already in the restaurant.
    return mayShowArrivalWidget(order, restaurant, !!Environment.isMobileApp || this.platform.is('mobileweb'));
  }

  openDirections(address: string): void {
    this.nativeShell.launchBrowser(address);
  }

  getFavText(): string {
    return this.saved() ? 'Favorited' : 'Favorite this Order';
  }

  protected override favoriteWords(): Question {
    return {
      ...super.favoriteWords(),
      subTitle: Environment.addFavoriteSubTitle,
      text: null,
      closeButton: this.text('Common.Labels.DontFavorite'),
    };
  }

  private async cancel(order: Order): Promise<void> {
    let known = order;
    try {
      if (!(await this.session.whileSignedIn(() => this.orders.cancelOrder(order)))) return;
      known = new Order({ ...order, status: 'Canceled' });
      void tellGuest(this.actions, { title: 'Order Canceled', text: 'Your order has been canceled.' });
    } catch (failure) {
      if (isHandled(failure)) return;
      void tellGuest(this.actions, { title: 'Unable to Cancel', text: 'Your order could not be canceled.' });
    }
    // After a failure, the kitchen may have started the order. Then the page no longer offers to cancel it.
    await this.getPriorOrderResponse(known);
  }

  /** Reloads the points after an order with a reward, which may have cost points. */
  private readBalance(): void {
    const hasReward = !!this.basket()?.appliedrewards?.length;
    if (this.authentication() && hasReward) this.actions.getPunchhUser(null, RELOAD).catch(() => undefined);
  }

  // For other brands.

  isWebApp(): boolean {
    return !Environment.isMobileApp && (this.platform.is('mobileweb') || this.platform.is('desktop'));
  }

  /** Signs up a guest with an account of another service. */
  cognitoFederatedSignIn(kind: FederationProvider, redirectUri?: string): Promise<void> {
    return this.social.start(kind, { signingUp: true, redirectUri });
  }
}
