import { ModelData } from './base.model';
import { PunchhStoreOffer } from './punchh.model';

/** A reward that is bought with points, for the older client, which sends its id as `redeemable_id`. */
export class LegacyPunchhRedeemable extends PunchhStoreOffer {
  constructor(data?: ModelData<LegacyPunchhRedeemable> | null) {
    super();
    this.initialize(data);
  }
}
