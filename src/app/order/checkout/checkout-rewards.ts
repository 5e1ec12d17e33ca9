import { computed, inject, signal } from '@angular/core';
import { RemoteConfigService } from '../../../core/shell/remote-config.service';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { OrderFlowService } from '../../shared/order-flow/order-flow.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import type { CustomCheckoutComponent } from './custom-checkout.component';

/** The loyalty program at the checkout: the applied reward, and whether a guest could earn points. */
export class CheckoutRewards {
  private readonly selectors = inject(AppStateSelectors);
  private readonly orderFlow = inject(OrderFlowService);
  private readonly program = inject(PunchhHelperService);
  private readonly remoteConfig = inject(RemoteConfigService);

  readonly inStoreLoyaltyEnabled = signal(false);
  /** Whether a guest who isn't signed in could earn points with this order. */
  readonly storeInLoyalty = computed(
    () => !this.page.authentication() && this.program.isStoreOfGuestEligibleForRewardsProgram(),
  );

  constructor(private readonly page: CustomCheckoutComponent) {}

  enter(): void {
    void this.setInStoreLoyalty();
    void this.checkReward();
  }

  /** Removes a reward that the member can no longer use, now and after changes. Returns whether the total changed. */
  async checkReward(): Promise<boolean> {
    return !!this.selectors.now().authentication && this.orderFlow.checkRewardValidity();
  }

  /** Stops the checks, because the basket mustn't change while it is ordered. */
  stopChecks(): void {
    this.orderFlow.stopRewardChecks();
  }

  async setInStoreLoyalty(): Promise<void> {
    this.inStoreLoyaltyEnabled.set(await this.remoteConfig.isInStoreLoyaltyEnabled());
  }
}
