import { Directive, inject, input, linkedSignal, signal } from '@angular/core';
import { AppStateActions } from '../core/facade/app-state-actions.service';
import { PunchhRedemption, PunchhReward } from '../core/models/punchh.model';
import { AnyReward, PunchhService } from './punchh.service';
import { asWalletRedeemable } from './wallet-redeemable';

/** Behaviour of a reward's card: its picture, and for brands that show codes on it, the code for the till. */
@Directive()
export abstract class RewardCardBase<Reward extends AnyReward = AnyReward> {
  protected readonly punchh = inject(PunchhService);
  protected readonly actions = inject(AppStateActions);

  readonly reward = input<Reward | null>();
  /** What the member has. */
  readonly loyaltyPoints = input(0);
  /** Pending while an offer is turned into a code; a fresh one each time, so that each shows. */
  readonly loadingPromise = signal<Promise<PunchhRedemption> | null>(null);

  /** The code, once there is one: opening the card again shows the same. */
  private readonly held = linkedSignal<AnyReward | null | undefined>(() => this.reward());

  getRewardImage(): string {
    return this.punchh.getRewardImage(this.reward());
  }

  /** Shows the code for the till. An offer without one gets it first; that is free. Nothing is ever bought here. */
  async openScanReward(): Promise<void> {
    if (this.loadingPromise()) return;
    const reward = this.held();
    if (reward instanceof PunchhReward && !reward.getBarcode() && this.punchh.isUsed()) {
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
