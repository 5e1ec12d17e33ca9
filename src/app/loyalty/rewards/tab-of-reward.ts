import { parseOfferMetadata } from '../../../core/models/offer-metadata';
import { MemberReward } from '../../shared/rewards/punchh-helper.service';
import { OFFERS_TAB, RewardGroup } from '../../shared/rewards/reward-group.model';

/** Returns the tab of a link's reward: that of its price, or the offers. */
export function tabOfReward(keyword: string, tabs: RewardGroup<MemberReward>[]): string {
  const isMeant = ({ meta_data }: MemberReward) => parseOfferMetadata(meta_data)?.keyword === keyword;
  const tab = tabs.find(({ header, associatedRewards }) => header !== OFFERS_TAB && associatedRewards.some(isMeant));
  return tab?.header ?? OFFERS_TAB;
}
