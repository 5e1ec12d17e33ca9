/*
 * Builds the loyalty requests for either of two URL layouts, chosen by `supportsAPIv5`, and sends
 * them through `PlatformClient`. Reads come in two kinds: some accept cached answers for a time,
 * while those that go through `readNow` set no cache time and never join a running request. Calls
 * that earn or spend points pass `CLEAR_REWARDS`, so that later reads don't show the old balance
 * or offers. Some answers become model objects, others are returned as they arrive.
 */
import { Injectable, inject } from '@angular/core';
import { CacheOptions, optionalPair, Pairs, path, PlatformClient } from '../core/api/platform-client.service';
import { modelsOf } from '../core/models/base.model';
import {
  PunchhBalance,
  PunchhChallenge,
  PunchhHistoryEvent,
  PunchhRedeemable,
  PunchhRedemption,
  PunchhReward,
  PunchhWalletRedeemable,
} from '../core/models/punchh.model';
import { CoreEnvironment } from '../core/settings/core-environment';
import { refuse } from '../core/util/app-refusal';

export type PlainRecord = Record<string, unknown>;

export interface ReceiptCode {
  /**
   * Also identifies a retry: `ClaimsService` compares it with the code whose response was lost.
   */
  bar_code: string;
  location_id?: string | number | null;
  latitude?: string | null;
  longitude?: string | null;
}

/** The result of a receipt or promotion code. */
export interface PointsEarned {
  /**
   * Missing when a lost claim is recognized by a new offer, or when the event's value has no
   * readable number.
   */
  points_earned?: number;
  code?: string[] | string;
}

/** Use it as `ttl` to load new data and cache the response. */
export const RELOAD = 'anew';

/** Clears the cache of data that changes when points are earned or spent. */
const CLEAR_REWARDS: CacheOptions = { clear: ['qualifyingrewards', 'punchh-offers', 'punchh-balances'] };

/** The loyalty program's API, proxied by the platform. The access token identifies the member. */
@Injectable({ providedIn: 'root' })
export class PunchhApiService {
  private readonly platform = inject(PlatformClient);
  /**
   * Computed once, when the service is created, so the API host and version must be set in
   * `CoreEnvironment` before that. `rewardUrl` reads them at each call.
   */
  private readonly mobileUrl =
    CoreEnvironment.apiBaseUrl + (CoreEnvironment.supportsAPIv5 ? '/punchh/api2/mobile' : '/punchhv2');

  async getPunchhBalance(ttl?: string): Promise<PunchhBalance> {
    const url = `${this.mobileUrl}${CoreEnvironment.supportsAPIv5 ? '/users' : ''}/balance`;
    // The key must stay the same as in `CLEAR_REWARDS`, otherwise a purchase would leave the old
    // balance in the cache for up to 300 seconds.
    const cache: CacheOptions = { ...cacheOptionsFor(ttl, '300'), key: 'punchh-balances' };
    return new PunchhBalance(await this.platform.send<object>('get', url, { cache }));
  }

  /** Rewards for points. */
  async getPunchhRedeemables(ttl?: string): Promise<PunchhRedeemable[]> {
    const answer = await this.platform.send<object[] | null>('get', `${rewardUrl()}/rewards`, {
      cache: cacheOptionsFor(ttl, '600'),
    });
    return modelsOf(PunchhRedeemable, answer);
  }

  async getPunchhUserOffers(ttl?: string): Promise<PunchhReward[]> {
    // `CLEAR_REWARDS` names this key too. `ClaimsService` passes `RELOAD`, because a cached list
    // could hide the offer that a code has just given.
    const cache: CacheOptions = { ...cacheOptionsFor(ttl, '600'), key: 'punchh-offers' };
    const answer = await this.platform.send<{ rewards: object[] | null }>('get', `${this.mobileUrl}/offers`, { cache });
    return modelsOf(PunchhReward, answer.rewards);
  }

  /**
   * A rejection doesn't prove that the receipt is unused, since the response may have been lost.
   * Claim through `ClaimsService`, which checks the history in that case.
   */
  submitBarcodePunchh(body: ReceiptCode): Promise<PointsEarned> {
    const url = `${this.mobileUrl}${CoreEnvironment.supportsAPIv5 ? '/checkins' : ''}/barcode`;
    return this.platform.send('post', url, { cache: CLEAR_REWARDS, body });
  }

  submitAppCodePunchh(body: { code: string }): Promise<PointsEarned> {
    return this.platform.send('post', `${this.mobileUrl}/coupons`, { cache: CLEAR_REWARDS, body });
  }

  /** Buys a reward, or redeems an offer of the wallet. Returns a code for the till, with the image of `reward`. */
  async purchaseRedeemable(reward: PunchhRedeemable | PunchhWalletRedeemable): Promise<PunchhRedemption> {
    const id = reward.getPurchaseId();
    // The two kinds of reward are bought under different names. A wallet offer keeps its id as it
    // is, while the other kind needs a number: "42" is sent as 42, and an id that isn't numeric
    // would become NaN.
    const body = reward instanceof PunchhWalletRedeemable ? { reward_id: id } : { redeemable_id: Number(id) };
    const request = { cache: CLEAR_REWARDS, body };
    const answer = await this.platform.send<object>('post', `${rewardUrl()}/reward`, request);
    // The image comes last, so it replaces one that the answer may contain.
    return new PunchhRedemption({ ...answer, redemption_image_url: reward.getImageUri() });
  }

  /**
   * `ClaimsService` compares this list before and after a claim, so the answer must not come from
   * a request that began before the claim.
   */
  async getPunchhHistory(): Promise<PunchhHistoryEvent[]> {
    const url = this.mobileUrl + (CoreEnvironment.supportsAPIv5 ? '/users/account_history' : '/history');
    return modelsOf(PunchhHistoryEvent, await this.readNow<object[] | null>(url));
  }

  getPunchhChallenges(raw: true): Promise<{ challenges: PlainRecord[] }>;
  getPunchhChallenges(raw?: false): Promise<PunchhChallenge[]>;
  /**
   * The lifetime is fixed, so unlike with the balance or the offers, a caller can't ask for new
   * data.
   */
  async getPunchhChallenges(raw = false): Promise<unknown> {
    const request = { cache: { seconds: 600 } };
    const url = `${this.mobileUrl}/challenges`;
    const answer = await this.platform.send<{ challenges: object[] | null }>('get', url, request);
    // The raw form keeps the other fields of the answer and only replaces a missing list with an
    // empty one, so callers can loop over it without a check.
    return raw ? { ...answer, challenges: answer.challenges ?? [] } : modelsOf(PunchhChallenge, answer.challenges);
  }

  getPunchhChallengeById(id: unknown, raw: true): Promise<PlainRecord>;
  getPunchhChallengeById(id: unknown, raw?: false): Promise<PunchhChallenge>;
  async getPunchhChallengeById(id: unknown, raw = false): Promise<unknown> {
    const request = { cache: { seconds: 500 } };
    const answer = await this.platform.send<object>('get', this.mobileUrl + path`/challenges/${id}`, request);
    // The raw form is the answer itself, not a copy.
    return raw ? answer : new PunchhChallenge(answer);
  }

  /**
   * Spends the banked amount, so the cached balance has to go. Unlike `purchaseRedeemable`, it
   * adds no image to the redemption.
   */
  async createRedemptionFromBankedCurrencyPunchh(amount: number): Promise<PunchhRedemption> {
    const request = { cache: CLEAR_REWARDS, body: { banked_currency: amount } };
    const url = `${this.mobileUrl}/redemptions/banked_currency`;
    return new PunchhRedemption(await this.platform.send<object>('post', url, request));
  }

  getUserProfileFieldQuestions(): Promise<PlainRecord[]> {
    return this.readNow(`${rewardUrl()}/profile_field_questions`);
  }

  getPunchhMembershipLevelQualificationPoints(): Promise<PlainRecord> {
    // Uses `/punchhv2` with either version of the platform, so neither `mobileUrl` nor `rewardUrl`
    // fits here.
    return this.readNow(`${CoreEnvironment.apiBaseUrl}/punchhv2/membership_level`);
  }

  /** Never shares an earlier request, because its response could show the points before a purchase. */
  private readNow<T>(url: string, query?: Pairs): Promise<T> {
    // `joins: false` matters right after a purchase: a read that started before it may still be
    // running, with the old points in its response.
    return this.platform.send('get', url, { query, joins: false });
  }

  // For other brands.
  getPunchhUserApplicableOffers(): Promise<never> {
    return refuse('The applicable-offers endpoint is not ready');
  }

  getPunchhCheckins(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/checkins`);
  }

  async createRedemptionFromPunchhVisits(body: object): Promise<PunchhRedemption> {
    const request = { cache: CLEAR_REWARDS, body };
    const url = `${this.mobileUrl}/redemptions/visits`;
    return new PunchhRedemption(await this.platform.send<object>('post', url, request));
  }

  punchhpointsConversion(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/conversions`);
  }

  transferCurrenctyPunchh(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/loyalty_transfers/currency`);
  }

  getEstimatedPointsPunchh(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/estimate_points`);
  }

  fetchPunchhMessages(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/messages`);
  }

  markMessagesReadPunchh(ids: unknown): Promise<unknown> {
    const body = { user_rich_notifications: ids };
    return this.platform.send('post', `${this.mobileUrl}/message_readerships`, { body });
  }

  fetchPunchhNotifications(): Promise<unknown> {
    return this.readNow(`${this.mobileUrl}/notifications`);
  }

  markPunchhNotificationsRead(ids: unknown): Promise<unknown> {
    // The path and the body's key differ from those in `markMessagesReadPunchh`, so the two calls
    // can't replace each other.
    return this.platform.send('put', `${this.mobileUrl}/offers/mark_read`, { body: { user_notifications: ids } });
  }

  createUserRelation(relation: object): Promise<PlainRecord> {
    return this.platform.send('post', `${this.mobileUrl}/user_relations`, { body: relation });
  }

  updateUserRelation(relation: { id: number | string }): Promise<PlainRecord> {
    // The id is sent twice, in the path and as part of the body.
    return this.platform.send('put', this.mobileUrl + path`/user_relations/${relation.id}`, { body: relation });
  }

  deleteUserRelation(id: number | string): Promise<unknown> {
    return this.platform.send('delete', this.mobileUrl + path`/user_relations/${id}`);
  }

  getUserGiftCardInfo(passcode?: string): Promise<PlainRecord[]> {
    const url = `${CoreEnvironment.apiBaseUrl}/punchhv2/gift_cards`;
    return this.readNow(url, optionalPair('passcode', passcode));
  }
}

/** In version 5 of the platform, rewards for points aren't below `mobileUrl`. */
function rewardUrl(): string {
  // The rewards are at `/punchh/rewards` in version 5 and at `/punchhv2/rewards` otherwise.
  return CoreEnvironment.apiBaseUrl + (CoreEnvironment.supportsAPIv5 ? '/punchh' : '/punchhv2');
}

/** "0" clears the whole cache. */
function cacheOptionsFor(ttl: string | undefined, standard: string): CacheOptions {
  // This check must come first, otherwise "anew" would be passed on as a number of seconds.
  if (ttl === RELOAD) return { seconds: standard, refresh: true };
  // A missing or empty `ttl` takes the standard time. For the balance, `undefined` gives "300" and
  // "60" gives "60", while "0" sets no time at all.
  return ttl === '0' ? { clear: 'all' } : { seconds: ttl || standard };
}
