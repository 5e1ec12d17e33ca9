import { PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';

/** The input of the dialog with a reward's details. Contains exactly one of the two rewards. */
export interface RewardModalData {
  reward?: PunchhReward | null;
  purchasableReward?: PunchhRedeemable | null;
  scanReward: boolean;
  /** Whether the member wants a code for the restaurant, so that ordering isn't offered. */
  inStore?: boolean;
  /** Whether the member can't afford the reward. Only a link can open the details of such a reward. */
  isLocked?: boolean;
}
