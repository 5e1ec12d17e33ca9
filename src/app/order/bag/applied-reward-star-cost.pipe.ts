import { Pipe, PipeTransform } from '@angular/core';
import { LoyaltyReward } from '../../../core/models/reward';

type Reward = Pick<LoyaltyReward, 'getReference'>;

/** A member's rewards of one price, or her offers. */
export interface RewardTab {
  /** The price in stars, or "Offers". */
  header: string;
  associatedRewards: Reward[];
}

/** What the applied reward costs, such as "-150"; an offer costs nothing. */
@Pipe({ name: 'appliedRewardStarCost' })
export class AppliedRewardStarCostPipe implements PipeTransform {
  transform(tabs?: RewardTab[] | null, applied?: Reward[] | null): string {
    const reference = applied?.[0]?.getReference();
    const tab = reference && tabs?.find((group) => group.associatedRewards.some((r) => r.getReference() === reference));
    return tab && tab.header !== 'Offers' ? `-${tab.header}` : '';
  }
}
