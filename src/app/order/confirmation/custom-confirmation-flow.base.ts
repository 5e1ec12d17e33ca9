import { Directive, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { OrderConfirmationBase } from '../../../core/checkout/order-confirmation.base';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { Order } from '../../../core/models/order.model';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { Environment } from '../../settings/environment';
import { appliedRewardCost } from '../cost-summary/applied-reward-cost';

const TRIES = 3;
const PAUSE_MS = 2000;

/** First layer of the brand's page: it has the kitchen begin, and offers what can still be done with the order. */
@Directive()
export abstract class CustomConfirmationFlowBase extends OrderConfirmationBase {
  override readonly environment = Environment;

  /** As far as we know, the kitchen has not heard of the order. */
  readonly isHeldBack = signal(false);

  /** What the applied reward cost, such as "-150"; empty for an offer. */
  readonly appliedRewardStarCost = signal('');

  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly nativeShell = inject(NativeShellService);
  /** Orders that are being released, by their id. */
  private readonly underWay = new Set<string>();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const reward = this.basket()?.appliedrewards?.[0];
    appliedRewardCost(this.actions, reward).then(
      (cost) => this.appliedRewardStarCost.set(cost),
      () => undefined,
    );
  }

  /** Releases an order that is wanted now. It is safe to do so again: the kitchen begins once. */
  async handleManualFire(order: Order): Promise<void> {
    if (!this.needsRelease(order) || this.underWay.has(order.id)) return;
    this.underWay.add(order.id);
    const answer = await this.release(order);
    this.underWay.delete(order.id);
    if (order.id !== this.orderResponse()?.id) return;
    this.isHeldBack.set(!answer && order.status !== 'In Progress');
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

  openDirections(address: string): void {
    this.nativeShell.launchBrowser(address);
  }

  getFavText(): string {
    return this.saved() ? 'Favorited' : 'Favorite this Order';
  }

  isWebApp(): boolean {
    return !Environment.isMobileApp && (this.platform.is('mobileweb') || this.platform.is('desktop'));
  }

  protected override openFavoriteAlert(): Promise<boolean> {
    return askGuest(this.actions, {
      title: Environment.addFavoriteTitle,
      subTitle: Environment.addFavoriteSubTitle,
      button: Environment.continueAdding,
      closeButton: this.text('Common.Labels.DontFavorite'),
      hasFormField: true,
      ionAlert: false,
    });
  }

  protected override forget(): void {
    super.forget();
    this.isHeldBack.set(false);
  }

  private needsRelease(order: Order): boolean {
    const isFetched = order.isPickup() || order.isDriveThru();
    return order.inASAPMode() && !isOver(order) && (isFetched || this.isWebApp());
  }

  /** Nothing when the kitchen could not be told. */
  private async release(order: Order): Promise<Order | undefined> {
    for (let attempt = 1; attempt <= TRIES; attempt++) {
      if (attempt > 1) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
      const answer = await this.actions.submitManualFire(order).catch(() => undefined);
      // Refused because it was cancelled elsewhere: then there is nothing to cook.
      if (answer && (answer.success !== false || isOver(answer))) return answer;
    }
    return undefined;
  }
}

function isOver({ status }: Order): boolean {
  return status === 'Canceled' || status === 'Completed';
}
