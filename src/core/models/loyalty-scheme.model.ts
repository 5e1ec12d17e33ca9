import { BaseModel, ModelData, withModels } from './base.model';
import { OloReward } from './olo-reward.model';

class LoyaltyMembership extends BaseModel {
  membershipnumber?: string;
  rewards: OloReward[] = [];

  constructor(data?: ModelData<LoyaltyMembership> | null) {
    super();
    this.initialize(withModels(data, { rewards: OloReward }));
  }
}

/** A loyalty program for a basket, with the rewards that the member can use. */
export class LoyaltyScheme extends BaseModel {
  id?: number;
  name?: string;
  membership?: LoyaltyMembership | null;

  constructor(data?: ModelData<LoyaltyScheme> | null) {
    super();
    this.initialize(withModels(data, { membership: LoyaltyMembership }));
  }
}
