import { computed, inject, signal } from '@angular/core';
import { EMPTY, catchError, distinctUntilChanged, from, map, switchMap } from 'rxjs';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import type { PageVisit } from '../../../core/shell/page-visit';
import { RemoteConfigService } from '../../../core/shell/remote-config.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { appliedRewardCost } from '../cost-summary/applied-reward-cost';
import type { CustomCheckoutComponent } from './custom-checkout.component';

/** What the loyalty program has to do with the order: the applied reward, and what a guest could earn. */
export class CheckoutRewards {
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly orderFlow = inject(OrderFlowService);
  private readonly program = inject(PunchhHelperService);
  private readonly remoteConfig = inject(RemoteConfigService);

  /** What the applied reward cost, such as "-150"; empty for an offer. */
  readonly appliedRewardStarCost = signal('');
  readonly inStoreLoyaltyEnabled = signal(false);
  /** A guest could earn something with this order. */
  readonly storeInLoyalty = computed(
    () => !this.page.authentication() && this.program.isStoreOfGuestEligibleForRewardsProgram(),
  );

  constructor(private readonly page: CustomCheckoutComponent) {}

  enter(visit: PageVisit): void {
    void this.setInStoreLoyalty();
    this.watch();
    const costs = this.selectors.basket.pipe(
      map((basket) => basket?.appliedrewards?.[0]),
      distinctUntilChanged((one, other) => one?.getReference() === other?.getReference()),
      switchMap((reward) => from(appliedRewardCost(this.actions, reward)).pipe(catchError(() => EMPTY))),
    );
    visit.follow(costs, (cost) => this.appliedRewardStarCost.set(cost));
  }

  /** Takes off what the member no longer has, now and after each change. True when the total is now another one. */
  async watch(): Promise<boolean> {
    return !!this.selectors.now().authentication && this.orderFlow.checkRewardValidity();
  }

  /** Leaves the basket alone, as an order under way needs it. */
  rest(): void {
    this.orderFlow.stopRewardChecks();
  }

  async setInStoreLoyalty(): Promise<void> {
    this.inStoreLoyaltyEnabled.set(await this.remoteConfig.isInStoreLoyaltyEnabled());
  }
}
