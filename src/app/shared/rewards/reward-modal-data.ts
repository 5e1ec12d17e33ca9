import { PunchhRedeemable, PunchhReward } from '../../../core/models/punchh.model';

/** What the details of a reward are opened with. Exactly one of the two rewards is there. */
export interface RewardModalData {
  reward?: PunchhReward | null;
  purchasableReward?: PunchhRedeemable | null;
  scanReward: boolean;
  /** The member has come for a code for the till: ordering is not offered. */
  inStore?: boolean;
  /** It costs more than the member has: a link has opened it. */
  isLocked?: boolean;
}
