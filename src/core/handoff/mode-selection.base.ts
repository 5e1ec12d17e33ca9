import { Directive, computed, inject, input, model, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { PICKUP_MODES } from '../models/basket-mode';
import { DeliveryAddress } from '../models/delivery.model';
import { CoreEnvironment } from '../settings/core-environment';
import { modalCloser } from '../shell/modal-closer';
import { Saving } from '../shell/saving';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { orderingFailure } from '../util/ordering-failure';
import { DELIVERY_SEARCH_FROM_MENU } from './delivery-search';
import type { HandoffSelectionBase } from './handoff-selection.base';
import type { TimeSelectionBase } from './time-selection.base';

export type ModeSelectionStep = 'handoff' | 'time';

/**
 * The dialog for the hand-off and the time. Its template contains both selections, `#handoff` and `#time`, and shows
 * the one for `currentMode`. Closes with `true` after the selection is saved in the basket.
 */
@Directive()
export abstract class ModeSelectionBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  private readonly router = inject(Router);
  private readonly close = modalCloser();
  /** The delivery address before any change. */
  private readonly address = this.state().basket?.deliveryaddress;

  /** Why a time must be chosen again. */
  readonly errMessage = input<string | null>(null);
  readonly currentMode = model<ModeSelectionStep | null>(null);
  readonly beginOrderFlow = input(false);

  readonly handoffSelectionComponent = viewChild<HandoffSelectionBase>('handoff');
  readonly timeSelectionComponent = viewChild<TimeSelectionBase>('time');

  /** Whether the time can be confirmed. */
  readonly timeIsValid = computed(() => !!this.timeSelectionComponent()?.isValid());
  /** Saves the selection. After a failure, the dialog stays open. */
  readonly saving = new Saving();

  constructor() {
    this.completeBasket();
  }

  /** Saves the hand-off, then asks for the time. At the start of an order, the checkout may do that later. */
  async setHandoffInBasket(): Promise<void> {
    await this.saving.run(async () => {
      await this.writeHandoff();
      if (this.beginOrderFlow() && CoreEnvironment.timeSelectionAtCheckout) await this.dismissModal(true);
      else this.currentMode.set('time');
    });
  }

  /** Saves the time, then closes the dialog. */
  async updateOrder(): Promise<void> {
    await this.saving.run(() => this.writeTime());
  }

  async dismissAndSwitchToDelivery(): Promise<void> {
    await this.dismissModal(false);
    // The finder reads its URL only when its page is entered, so open another URL first.
    if (this.router.url.split('?')[0] === DELIVERY_SEARCH_FROM_MENU) await this.router.navigateByUrl('/order');
    await this.router.navigateByUrl(DELIVERY_SEARCH_FROM_MENU);
  }

  dismissModal(result?: boolean): Promise<void> {
    return this.close(result);
  }

  protected async writeHandoff(): Promise<void> {
    const mode = this.handoffSelectionComponent()?.selectedHandoff();
    if (mode && PICKUP_MODES.includes(mode)) await this.actions.setDeliveryMode(mode);
  }

  /** Closes the dialog after the time is saved. Otherwise the guest selects another time. */
  protected async writeTime(): Promise<void> {
    if ((await this.timeSelectionComponent()?.confirm()) === false) return this.currentMode.set('time');
    await this.keepAddress();
    await this.dismissModal(true);
  }

  /** Restores the delivery address if the basket has lost it. */
  private async keepAddress(): Promise<void> {
    const { basket } = this.state();
    if (!this.address || !basket?.isDelivery() || basket.deliveryaddress) return;
    const address = new DeliveryAddress(this.address);
    await (basket.isDispatch() ? this.actions.setDispatchAddress(address) : this.actions.setDeliveryAddress(address));
  }

  /** Loads the basket's restaurant if it is missing, because its hand-offs and hours are needed. */
  private completeBasket(): void {
    this.selectors.basket
      .pipe(
        filter((basket) => !!basket && !basket.restaurant),
        map((basket) => basket!.vendorid),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((id) =>
        this.actions.getLocation(id).catch((failure) => this.saving.failure.set(orderingFailure(failure).message)),
      );
  }
}
