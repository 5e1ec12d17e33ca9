import { PunchhReward, PunchhWalletRedeemable } from '../core/models/punchh.model';

/** Converts an offer to a type that `purchaseReward` accepts. The purchase costs nothing. */
export function asWalletRedeemable(reward: PunchhReward): PunchhWalletRedeemable {
  return new PunchhWalletRedeemable({
    ...reward,
    redeemable_id: reward.getId(),
    redeemable_image_url: reward.getImageUri(),
  });
}
