import { InjectionToken } from '@angular/core';
import { PunchhUser } from '../models/punchh.model';
import { LoyaltyReward } from '../models/reward';
import { SessionMUser } from '../models/sessionm.model';

export type LoyaltyProfile = PunchhUser | SessionMUser;

/** A member's points, as far as the program tells them. */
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
 * Points and rewards of a member. A `ttl` is the age in seconds, as text, up to which a stored answer will do; "0" asks
 * afresh. Lists are null where there is no loyalty program.
 */
export interface LoyaltyProvider {
  /** Without a profile, that of the signed-in member. */
  getLoyaltyProfile(profile?: object | null, ttl?: string): Promise<LoyaltyProfile | null>;
  getLoyaltyRewards(ttl?: string): Promise<LoyaltyReward[]> | null;
  /** Rewards to be bought with points. */
  getPurchasableRewards(ttl?: string): Promise<unknown> | null;
  getWalletRewards(ttl?: string): Promise<unknown> | null;
  checkProfileInstance(profile: unknown): boolean;
  purchaseReward(reward: object): Promise<unknown>;
  getLoyaltyHistory(): Promise<unknown> | null;
}

export const GorvelLoyaltyProvider = new InjectionToken<LoyaltyProvider>('GorvelLoyaltyProvider');
