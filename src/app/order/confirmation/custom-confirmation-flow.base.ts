import { Directive, computed, inject, signal } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { merge } from 'rxjs';
import { OrderConfirmationBase } from '../../../core/checkout/order-confirmation.base';
import { Question, tellGuest } from '../../../core/facade/alerts';
import { FederationProvider } from '../../../core/models/federation-provider';
import { Order } from '../../../core/models/order.model';
import { Restaurant } from '../../../core/models/restaurant.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { NetworkWatch } from '../../../core/native/network-watch.adapter';
import { isFetched, isLongPast, isOver } from '../../../core/orders/order-words';
import { releaseOrder } from '../../../core/orders/release-order';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { AppReview } from '../../../core/shell/review/app-review.service';
import { ANEW } from '../../../punchh/punchh-api.service';
import { Environment } from '../../settings/environment';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { SocialSignIn } from '../../shared/social-sign-in.service';
import { appliedRewardCost } from '../cost-summary/applied-reward-cost';
import { beginTrips, mayShowArrivalWidget } from './order-trip';

const reviewDialog = () =>
  import('../../shared/app-review-modal/app-review-modal.component').then((file) => file.AppReviewModalComponent);

/** First layer of the brand's page: it has the kitchen begin, and offers what can still be done with the order. */
@Directive()
export abstract class CustomConfirmationFlowBase extends OrderConfirmationBase {
  override readonly environment = Environment;

  private readonly releaseFailed = signal(false);
  /** As far as we know, the kitchen has not heard of an order that is still wanted. */
  readonly isHeldBack = computed(() => {
    const order = this.orderResponse();
    return !!order && !isOver(order) && this.releaseFailed();
  });

  /** What the applied reward cost, such as "-150"; empty for an offer. */
  readonly appliedRewardStarCost = signal('');

  /** Whether the member has closed the line about her points. It is back when she comes here again. */
  readonly hideLoyaltyHeadline = signal(false);
  private readonly rewards = inject(PunchhHelperService);
  readonly isInLoyalty = computed(() => !!this.authentication() && this.rewards.isUserEligibleForRewardsProgram());

  private readonly platform = inject(Platform);
  private readonly nativeShell = inject(NativeShellService);
  private readonly social = inject(SocialSignIn);
  private readonly reviews = inject(AppReview);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly network = inject(NetworkWatch);
  /** Orders that are being released, by their id. */
  private readonly underWay = new Set<string>();

  constructor() {
    super();
    beginTrips(this.orderResponse, this.basket);
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.hideLoyaltyHeadline.set(false);
    this.visit.follow(merge(this.lifecycle.resume, this.network.connected), () => this.releaseHeldBack());
    this.readBalance();
    const reward = this.basket()?.appliedrewards?.[0];
    appliedRewardCost(this.actions, reward).then(
      (cost) => this.appliedRewardStarCost.set(cost),
      () => undefined,
    );
    void this.reviews.initReviewProcess(reviewDialog);
  }

  /** An order ends the visit to a kiosk: whoever goes on from here is the next in the line. */
  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    if (Environment.isKiosk) void this.actions.userLoggedOut();
  }

  /** Releases an order that is wanted now. It is safe to do so again: the kitchen begins once. */
  async handleManualFire(order: Order): Promise<void> {
    if (!this.needsRelease(order)) return this.actions.viewedConfirmationPage();
    if (this.underWay.has(order.id)) return;
    this.underWay.add(order.id);
    const answer = await releaseOrder(this.actions, order);
    this.underWay.delete(order.id);
    if (order.id !== this.orderResponse()?.id) return;
    this.releaseFailed.set(!answer && order.status !== 'In Progress');
    if (!this.isHeldBack()) this.actions.viewedConfirmationPage();
    if (answer) await this.getPriorOrderResponse(answer, false);
  }

  async cancelOrder(order: Order): Promise<void> {
    try {
      if (!(await this.orders.cancelOrder(order))) return;
    } catch {
      const text = 'Your order could not be canceled.';
      return void tellGuest(this.actions, { title: 'Unable to Cancel', text });
    }
    void tellGuest(this.actions, { title: 'Order Canceled', text: 'Your order has been canceled.' });
    await this.getPriorOrderResponse(new Order({ ...order, status: 'Canceled' }), false);
  }

  /** Takes the order back into the bag. */
  async modifyOrder(order: Order): Promise<void> {
    try {
      if (await this.orders.modifyOrder(order)) await this.router.navigateByUrl('/order/my-bag');
    } catch (failure) {
      void tellGuest(this.actions, { failure });
    }
  }

  canDisplayArrivalNotificationButton(order: Order, restaurant: Restaurant | null): boolean {
    if (Environment.isKiosk) return false; // She is there.
    return mayShowArrivalWidget(order, restaurant, !!Environment.isMobileApp || this.platform.is('mobileweb'));
  }

  openDirections(address: string): void {
    this.nativeShell.launchBrowser(address);
  }

  getFavText(): string {
    return this.saved() ? 'Favorited' : 'Favorite this Order';
  }

  isWebApp(): boolean {
    return !Environment.isMobileApp && (this.platform.is('mobileweb') || this.platform.is('desktop'));
  }

  /** For brands whose page lets a guest join with an account elsewhere. */
  cognitoFederatedSignIn(kind: FederationProvider, redirectUri?: string): Promise<void> {
    return this.social.start(kind, { signingUp: true, redirectUri });
  }

  protected override favoriteWords(): Question {
    return {
      ...super.favoriteWords(),
      subTitle: Environment.addFavoriteSubTitle,
      text: null,
      closeButton: this.text('Common.Labels.DontFavorite'),
    };
  }

  protected override forget(): void {
    super.forget();
    this.releaseFailed.set(false);
  }

  /** A reward of the order has cost the member points. */
  private readBalance(): void {
    const hasReward = !!this.basket()?.appliedrewards?.length;
    if (this.authentication() && hasReward) this.actions.getPunchhUser(null, ANEW).catch(() => undefined);
  }

  /** The connection may be back. */
  private releaseHeldBack(): void {
    const order = this.orderResponse();
    if (order && this.isHeldBack()) void this.handleManualFire(order);
  }

  private needsRelease(order: Order): boolean {
    const isWanted = order.inASAPMode() && !isOver(order) && !isLongPast(order);
    return isWanted && (isFetched(order) || this.isWebApp());
  }
}
