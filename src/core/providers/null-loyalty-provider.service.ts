/*
 * Answers without any request: the profile and the lists are `null`, and a purchase resolves with
 * no value.
 */
import { Injectable } from '@angular/core';
import { LoyaltyProvider } from './loyalty-provider';

/** For brands without a loyalty program. */
@Injectable()
export class NullLoyaltyProvider implements LoyaltyProvider {
  async getLoyaltyProfile() {
    return null;
  }

  getLoyaltyRewards() {
    return null;
  }

  getPurchasableRewards() {
    return null;
  }

  getWalletRewards() {
    return null;
  }

  /**
   * Stays `false` for `null`, which is what `getLoyaltyProfile` resolves to.
   */
  checkProfileInstance(profile: unknown) {
    return profile instanceof NullLoyaltyProvider;
  }

  async purchaseReward() {
    // There is nothing to buy.
  }

  getLoyaltyHistory() {
    return null;
  }
}
