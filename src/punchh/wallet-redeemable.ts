import { PunchhReward, PunchhWalletRedeemable } from '../core/models/punchh.model';

/** An offer in the form in which it is turned into a code for the till: it costs nothing. */
export function asWalletRedeemable(reward: PunchhReward): PunchhWalletRedeemable {
  return new PunchhWalletRedeemable({
    ...reward,
    redeemable_id: reward.getId(),
    redeemable_image_url: reward.getImageUri(),
  });
}
