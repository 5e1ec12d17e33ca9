import { Pipe, PipeTransform } from '@angular/core';
import { LoyaltyReward } from '../../../core/models/reward';
import { OFFERS_TAB, RewardGroup } from '../../shared/rewards/reward-group.model';

type Reward = Pick<LoyaltyReward, 'getReference'>;

/** What the applied reward costs, such as "-150"; an offer costs nothing. */
@Pipe({ name: 'appliedRewardStarCost' })
export class AppliedRewardStarCostPipe implements PipeTransform {
  transform(tabs?: RewardGroup<Reward>[] | null, applied?: Reward[] | null): string {
    const reference = applied?.[0]?.getReference();
    const tab = reference && tabs?.find((group) => group.associatedRewards.some((r) => r.getReference() === reference));
    return tab && tab.header !== OFFERS_TAB ? `-${tab.header}` : '';
  }
}
