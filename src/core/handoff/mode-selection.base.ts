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
 * The modal that asks how the food is handed over and when. Both choices stand in it from the start, marked `#handoff` and
 * `#time`, and the screen shows the one that `currentMode` names. Closes with true once the basket has what was chosen.
 */
@Directive()
export abstract class ModeSelectionBase {
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly state = this.selectors.now;
  private readonly router = inject(Router);
  private readonly close = modalCloser();
  /** As it was before any choice went into the basket. */
  private readonly address = this.state().basket?.deliveryaddress;

  /** Why a time must be chosen again. */
  readonly errMessage = input<string | null>(null);
  readonly currentMode = model<ModeSelectionStep | null>(null);
  readonly beginOrderFlow = input(false);

  readonly handoffSelectionComponent = viewChild<HandoffSelectionBase>('handoff');
  readonly timeSelectionComponent = viewChild<TimeSelectionBase>('time');

  /** Whether the time can be confirmed. */
  readonly timeIsValid = computed(() => !!this.timeSelectionComponent()?.isValid());
  /** A platform that refuses the choice leaves the modal open. */
  readonly saving = new Saving();

  constructor() {
    this.completeBasket();
  }

  /** The hand-off has been chosen; the time comes next, unless it is asked for at checkout. */
  async setHandoffInBasket(): Promise<void> {
    await this.saving.run(async () => {
      await this.writeHandoff();
      if (this.beginOrderFlow() && CoreEnvironment.timeSelectionAtCheckout) await this.dismissModal(true);
      else this.currentMode.set('time');
    });
  }

  /** Everything has been chosen. */
  async updateOrder(): Promise<void> {
    await this.saving.run(() => this.writeTime());
  }

  async dismissAndSwitchToDelivery(): Promise<void> {
    await this.dismissModal(false);
    // The finder looks at its address only when it is entered.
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

  /** Closes once the basket has the time; else the guest chooses another one. */
  protected async writeTime(): Promise<void> {
    if ((await this.timeSelectionComponent()?.confirm()) === false) return this.currentMode.set('time');
    await this.keepAddress();
    await this.dismissModal(true);
  }

  /** A new time may cost a delivery its address. */
  private async keepAddress(): Promise<void> {
    const { basket } = this.state();
    if (!this.address || !basket?.isDelivery() || basket.deliveryaddress) return;
    const address = new DeliveryAddress(this.address);
    await (basket.isDispatch() ? this.actions.setDispatchAddress(address) : this.actions.setDeliveryAddress(address));
  }

  /** A basket from storage comes without its restaurant, whose offers and hours are needed here. */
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
