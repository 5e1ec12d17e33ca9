import { Directive, inject, input, linkedSignal, signal } from '@angular/core';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { PunchhRedemption, PunchhReward } from '../core/models/punchh.model';
import { CoreEnvironment } from '../core/settings/core-environment';
import { AnyReward, PunchhService } from './punchh.service';
import { asWalletRedeemable } from './wallet-redeemable';

/** Behaviour of a reward's card: its image and, if the brand shows one, its code for the till. */
@Directive()
export abstract class RewardCardBase<Reward extends AnyReward = AnyReward> {
  protected readonly punchh = inject(PunchhService);
  protected readonly actions = inject(AppStateActions);

  readonly reward = input<Reward | null>();
  readonly loyaltyPoints = input(0);
  /** The pending request for an offer's code. */
  readonly loadingPromise = signal<Promise<PunchhRedemption> | null>(null);

  /** Keeps the code, so that the card shows the same one again. */
  private readonly held = linkedSignal<AnyReward | null | undefined>(() => this.reward());

  getRewardImage(): string {
    return this.punchh.getRewardImage(this.reward());
  }

  /** Shows the code for the till. If an offer has none, first creates it, which is free. Never buys a reward. */
  async openScanReward(): Promise<void> {
    if (this.loadingPromise()) return;
    const reward = this.held();
    if (reward instanceof PunchhReward && !reward.getBarcode() && CoreEnvironment.punchh) {
      this.held.set(await this.redeem(reward));
    }
    const shown = this.held();
    if (shown) await this.punchh.openScanReward(shown, this.loyaltyPoints());
  }

  private async redeem(offer: PunchhReward): Promise<PunchhRedemption> {
    const redemption = this.actions.purchaseReward(asWalletRedeemable(offer)) as Promise<PunchhRedemption>;
    this.loadingPromise.set(redemption);
    try {
      return await redemption;
    } finally {
      this.loadingPromise.set(null);
    }
  }
}
