import { computed, inject, signal } from '@angular/core';
import { RemoteConfigService } from '../../../core/shell/remote-config.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import type { CustomCheckoutComponent } from './custom-checkout.component';

/** What the loyalty program has to do with the order: the applied reward, and what a guest could earn. */
export class CheckoutRewards {
  private readonly selectors = inject(AppStateSelectors);
  private readonly orderFlow = inject(OrderFlowService);
  private readonly program = inject(PunchhHelperService);
  private readonly remoteConfig = inject(RemoteConfigService);

  readonly inStoreLoyaltyEnabled = signal(false);
  /** A guest could earn something with this order. */
  readonly storeInLoyalty = computed(
    () => !this.page.authentication() && this.program.isStoreOfGuestEligibleForRewardsProgram(),
  );

  constructor(private readonly page: CustomCheckoutComponent) {}

  enter(): void {
    void this.setInStoreLoyalty();
    this.watch();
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
