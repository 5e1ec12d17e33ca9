import { Directive, inject, input, output } from '@angular/core';
import { PunchhRedeemable } from '../core/models/punchh.model';
import { PunchhService } from './punchh.service';

/** Behaviour of a reward that is bought with points. */
@Directive()
export abstract class PurchasableRewardCardBase {
  private readonly punchh = inject(PunchhService);

  readonly reward = input<PunchhRedeemable | null>();
  readonly loyaltyPoints = input(0);
  readonly redeemNow = output<PunchhRedeemable | null | undefined>();

  /** Overridden by a dialog that gets its reward differently. */
  protected shownReward(): PunchhRedeemable | null | undefined {
    return this.reward();
  }

  getRewardImage(): string {
    return this.punchh.getRewardImage(this.shownReward());
  }

  isUnlocked(): boolean {
    return this.getPointsNeeded() <= 0;
  }

  /** Negative if the member has more than enough. */
  getPointsNeeded(): number {
    return (this.shownReward()?.getPrice() ?? 0) - this.loyaltyPoints();
  }

  redeemNowClick(): void {
    this.redeemNow.emit(this.shownReward());
  }
}
