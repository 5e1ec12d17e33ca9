import { InjectionToken } from '@angular/core';
import { PunchhUser } from '../models/punchh.model';
import { LoyaltyReward } from '../models/reward';
import { SessionMUser } from '../models/sessionm.model';

export type LoyaltyProfile = PunchhUser | SessionMUser;

/** A member's points. Programs provide different fields. */
export interface LoyaltyPoints {
  currentPoints?: number;
  lifetimePoints?: number;
  currentTierPoints?: number;
  currentTierName?: string;
  nextTierPoints?: number;
  nextTierName?: string;
  nextTierTotal?: number;
  loyaltyId?: string;
}

/**
 * Points and rewards of a member. `ttl` says for how many seconds a response can be reused; "0" ignores stored
 * responses. Providers may accept other words, too. Lists are `null` without a loyalty program.
 */
export interface LoyaltyProvider {
  /** Without `profile`, loads that of the signed-in member. */
  getLoyaltyProfile(profile?: object | null, ttl?: string): Promise<LoyaltyProfile | null>;
  getLoyaltyRewards(ttl?: string): Promise<LoyaltyReward[]> | null;
  /** Rewards that can be bought with points. */
  getPurchasableRewards(ttl?: string): Promise<unknown> | null;
  getWalletRewards(ttl?: string): Promise<unknown> | null;
  checkProfileInstance(profile: unknown): boolean;
  purchaseReward(reward: object): Promise<unknown>;
  getLoyaltyHistory(): Promise<unknown> | null;
}

export const GorvelLoyaltyProvider = new InjectionToken<LoyaltyProvider>('GorvelLoyaltyProvider');
