/*
 * Picks the dialog for a reward or an offer, loads its code on demand and waits until `modals.ask`
 * is done.
 */
import { Modals } from '../../../core/shell/modals';
import { RewardModalData } from './reward-modal-data';

const ofOffer = () =>
  import('./custom-reward-details/custom-reward-details.component').then((file) => file.CustomRewardDetailsComponent);
const ofRewardOnSale = () =>
  import('./custom-purchasable-reward-card/custom-purchasable-reward-card.component').then(
    (file) => file.CustomPurchasableRewardCardComponent,
  );

/** Opens the details of a reward or an offer. Resolves after they are closed. */
export async function showRewardDetails(modals: Modals, data: RewardModalData): Promise<void> {
  // A price of 0 or none also leads to `ofOffer`, whose component can show a `purchasableReward`
  // too; the label remains "Reward Details".
  const screen = data.purchasableReward?.getPrice() ? ofRewardOnSale : ofOffer;
  const label = data.purchasableReward ? 'Reward Details' : 'Offer Details';
  await modals.ask(screen, { label, props: { data }, cssClass: 'sheet reward-detail-modal' });
}
