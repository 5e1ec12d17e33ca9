import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { OloReward } from '../../../../core/models/olo-reward.model';
import { PunchhRedeemable } from '../../../../core/models/punchh.model';
import { MemberReward } from '../punchh-helper.service';

/** One reward or offer: on the rewards page it opens its details, in the bag it is applied or taken off. */
@Component({
  selector: 'app-custom-reward-card',
  templateUrl: './custom-reward-card.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomRewardCardComponent {
  readonly reward = input<MemberReward | OloReward | null>();
  /** What the member has. */
  readonly loyaltyPoints = input(0);
  readonly bagReward = input(false, { transform: booleanAttribute });
  /** It is applied to the bag. */
  readonly isSelected = input(false, { transform: booleanAttribute });
  /** The price, where the reward itself doesn't know it. */
  readonly rewardsRequired = input(0);
  /** A tap in the bag. */
  readonly activateReward = output<void>();

  protected readonly price = computed(() => {
    const reward = this.reward();
    return this.rewardsRequired() || (reward instanceof PunchhRedeemable && reward.getPrice()) || 0;
  });
  /** What stands in the bag was found to be within the member's means. */
  protected readonly isUnlocked = computed(
    () => !(this.reward() instanceof PunchhRedeemable) || this.price() <= this.loyaltyPoints(),
  );

  protected choose(): void {
    if (this.isUnlocked() && this.bagReward()) this.activateReward.emit();
  }
}
