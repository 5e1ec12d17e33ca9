import { Directive, inject, input, output } from '@angular/core';
import { PunchhRedeemable } from '../core/models/punchh.model';
import { PunchhService } from './punchh.service';

/** Behaviour of a reward that is bought with points. */
@Directive()
export abstract class PurchasableRewardCardBase {
  private readonly punchh = inject(PunchhService);

  readonly reward = input<PunchhRedeemable | null>();
  /** What the member has. */
  readonly loyaltyPoints = input(0);
  readonly redeemNow = output<PunchhRedeemable | null | undefined>();

  /** A dialog may be handed its reward in another way. */
  protected shown(): PunchhRedeemable | null | undefined {
    return this.reward();
  }

  getRewardImage(): string {
    return this.punchh.getRewardImage(this.shown());
  }

  isUnlocked(): boolean {
    return this.getPointsNeeded() <= 0;
  }

  /** Below zero when she has more than enough. */
  getPointsNeeded(): number {
    return (this.shown()?.getPrice() ?? 0) - this.loyaltyPoints();
  }

  redeemNowClick(): void {
    this.redeemNow.emit(this.shown());
  }
}
