import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { OloReward } from '../../../core/models/olo-reward.model';
import { PunchhRedeemable } from '../../../core/models/punchh.model';

/** What the applied reward costs the member, such as "-150". An offer, which lapses some day, costs nothing. */
export async function appliedRewardCost(actions: AppStateActions, reward?: OloReward): Promise<string> {
  if (!reward || reward.getExpirationDate()) return '';
  const { payload } = (await actions.getPurchasableRewards()) as { payload?: PunchhRedeemable[] };
  return getSelectedRewardStarCost(reward.getReference(), payload ?? []);
}

function getSelectedRewardStarCost(reference: string | undefined, rewards: readonly PunchhRedeemable[]): string {
  const reward = rewards.find(({ redeemable_id }) => String(redeemable_id) === reference);
  return reward ? `-${reward.points_required_to_redeem}` : '';
}
