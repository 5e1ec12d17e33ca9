import { parseOfferMetadata } from '../../../core/models/offer-metadata';
import { OloReward } from '../../../core/models/olo-reward.model';
import { PunchhReward } from '../../../core/models/punchh.model';
import { MemberReward } from '../../shared/rewards/punchh-helper.service';
import { RewardGroup } from '../../shared/rewards/reward-group.model';

/** Returns the program's tabs with the rewards that the bag accepts, each as often as it can be used. */
export function rewardTabs(groups: RewardGroup<MemberReward>[], accepted: OloReward[]): RewardGroup<OloReward>[] {
  return groups
    .map((group) => ({
      ...group,
      associatedRewards: group.associatedRewards.flatMap((entry) => bagRewardsOf(entry, accepted)),
    }))
    .filter(({ associatedRewards }) => associatedRewards.length);
}

/** `externalreference` is the program's `reward_id` for offers, and its `redeemable_id` for rewards on sale. */
function bagRewardsOf(entry: MemberReward, accepted: OloReward[]): OloReward[] {
  const id = entry instanceof PunchhReward ? entry.reward_id : entry.redeemable_id;
  const match = accepted.find(({ externalreference }) => Number(externalreference) === id);
  if (!match) return [];
  const reward = new OloReward({ ...match, meta_data: parseOfferMetadata(entry.meta_data) });
  return Array<OloReward>(match.quantityavailable ?? 1).fill(reward);
}
