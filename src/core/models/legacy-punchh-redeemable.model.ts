import { ModelData } from './base.model';
import { PunchhStoreOffer } from './punchh.model';

/** A reward that points can buy, as the older client reads it. It is bought by another field than an offer of the wallet. */
export class LegacyPunchhRedeemable extends PunchhStoreOffer {
  constructor(data?: ModelData<LegacyPunchhRedeemable> | null) {
    super();
    this.initialize(data);
  }
}
