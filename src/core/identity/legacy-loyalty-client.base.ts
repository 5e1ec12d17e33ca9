import { inject } from '@angular/core';
import { ApiHelper } from '../api/api-helper.service';
import { Pairs, path } from '../api/platform-client.service';
import { modelsOf } from '../models/base.model';
import { OAuthToken } from '../models/auth-token.model';
import { PunchhLogin, SessionMLogin } from '../models/credential.model';
import { LegacyPunchhRedeemable } from '../models/legacy-punchh-redeemable.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { PunchhAppleConnect, PunchhAuthResult } from '../models/punchh-auth.model';
import {
  PunchhBalance,
  PunchhChallenge,
  PunchhHistoryEvent,
  PunchhRedeemable,
  PunchhRedemption,
  PunchhReward,
  PunchhUser,
} from '../models/punchh.model';
import { LoyaltyStoreOffer } from '../models/reward';
import {
  SessionMErrors,
  SessionMMessage,
  SessionMRewardStore,
  SessionMUserOffers,
} from '../models/sessionm-legacy.model';
import { SessionMRewardStoreOffer, SessionMUser, SessionMUserOffer } from '../models/sessionm.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { refuse } from '../util/app-refusal';
import { accountRequest } from './account-request';
import { NewPassword } from './cognito-session';
import { filled, punchhPassword, punchhUpdate, signInToPlatform, signInToPunchh } from './punchh-session';

const REWARD_STORES = '/sessionm/proxy/offers/api/2.0/offers/rewardstores';
const FIRST_HUNDRED = { skip: 0, take: 100 };
const WITH_CULTURE = { ...FIRST_HUNDRED, include_pending_extended_data: false, culture: 'en-US' };

interface SessionMAnswer {
  status?: string;
  errors?: object;
  user?: object;
}

/** Base of the older identity client: accounts and points of SessionM and Punchh. */
export abstract class LegacyLoyaltyClient {
  protected readonly api = inject(ApiHelper);
  protected readonly ask = accountRequest();

  // SessionM

  async refreshToken({ refresh_token }: Pick<OAuthToken, 'refresh_token'>): Promise<OAuthToken> {
    const { sessionmRedirectUri, sessionmClientId } = CoreEnvironment;
    const query: Pairs = [
      ['redirect_uri', sessionmRedirectUri ?? ''],
      ['grant_type', 'refresh_token'],
      ['refresh_token', refresh_token ?? ''],
      ['client_id', sessionmClientId ?? ''],
    ];
    return new OAuthToken(await this.ask<object>('post', '/sessionm/proxy/oauth/token', { query, body: {} }));
  }

  /** Accepts only a code, because a password in the URL of this GET request would end up in server logs. */
  async authenticateWithSessionm({ code }: SessionMLogin): Promise<User> {
    if (!code) return refuse('Sign in on the page of SessionM.');
    return this.exchangeCode('/sessionm/oauth/authorization', code, CoreEnvironment.sessionmRedirectUri);
  }

  async getSessionMUser(): Promise<SessionMUser> {
    const user = await this.readSessionMUser();
    if (!CoreEnvironment.sessionmSfSync || user.external_id) return user;
    // The synchronisation may have added the `external_id`.
    return this.syncSessionM({}).then(
      () => this.readSessionMUser(),
      () => user,
    );
  }

  async updateUserInSessionM(profile: object): Promise<SessionMUser> {
    const body = profile instanceof LoyaltyContactProfile ? sessionMUpdate(profile) : profile;
    const answer = requireSuccess(
      await this.ask<SessionMAnswer>('put', ownPath('update_user'), { body, query: clientId() }),
    );
    const user = new SessionMUser(answer.user);
    await this.syncSessionM({ email: user.email }).catch(() => undefined);
    return user;
  }

  async updatePasswordInSessionM(_user: SessionMUser, { newpassword }: NewPassword): Promise<unknown> {
    const perform = (body: object) =>
      this.ask<{ user: { verification_string: string } }>('post', appPath('perform'), { body });
    const { user } = await perform({ sendPasswordResetEmail: { send_email: false } });
    return perform({ updatePassword: { token: user.verification_string, password: newpassword } });
  }

  getRewardStores(): Promise<SessionMRewardStore[]> {
    return this.readRewardStores('get_reward_stores', WITH_CULTURE);
  }

  getUserRewardStores(): Promise<SessionMRewardStore[]> {
    return this.readRewardStores('get_user_reward_stores', { ...FIRST_HUNDRED, include_point_balances: true });
  }

  async getRewardStoreOffers(stores: Pick<SessionMRewardStore, 'id'>[]): Promise<SessionMRewardStoreOffer[]> {
    const body = { reward_store_ids: stores.map(({ id }) => id), ...FIRST_HUNDRED };
    const { reward_store_offers: offers } = await this.requestPayload<{ reward_store_offers: object[] | null }>(
      `${REWARD_STORES}/get_reward_store_offers`,
      body,
    );
    return modelsOf(SessionMRewardStoreOffer, offers);
  }

  async purchaseReward(offer: LoyaltyStoreOffer): Promise<SessionMUserOffer> {
    const wanted = { reward_store_id: offer.getStoreId(), reward_store_offer_id: offer.getPurchaseId(), quantity: 1 };
    const bought = await this.requestPayload<{ user_offer: object }>(`${REWARD_STORES}/purchase_offer`, wanted);
    return new SessionMUserOffer(bought.user_offer);
  }

  async getUserOffers(): Promise<SessionMUserOffers> {
    const url = '/sessionm/proxy/offers/api/2.0/offers/get_user_offers';
    return new SessionMUserOffers(await this.requestPayload<object>(url, WITH_CULTURE));
  }

  async sessionmUserInbox(): Promise<SessionMMessage[]> {
    const answer = await this.ask<SessionMAnswer & { messages: object[] | null }>('get', appPath('messages'));
    return modelsOf(SessionMMessage, requireSuccess(answer).messages);
  }

  // Punchh

  async authenticateWithPunchh(login: PunchhLogin, challenge?: string | null): Promise<User> {
    return signInToPlatform(this.api, await signInToPunchh(this.ask, login, challenge));
  }

  async getPunchhUser(): Promise<PunchhUser> {
    const answer = await this.ask<{ user?: object }>('get', '/punchhv2/user');
    return new PunchhUser(answer.user ?? answer);
  }

  async updateUserInPunchh(profile: LoyaltyContactProfile): Promise<PunchhUser | null> {
    const { user } = await this.changePunchhUser(punchhUpdate(profile));
    return user ? new PunchhUser(user) : null;
  }

  async updatePasswordInPunchh(change: NewPassword): Promise<PunchhUser> {
    return new PunchhUser((await this.changePunchhUser(punchhPassword(change))) as object);
  }

  async getPunchhHistory(): Promise<PunchhHistoryEvent[]> {
    return modelsOf(PunchhHistoryEvent, await this.ask<object[] | null>('get', '/punchhv2/history'));
  }

  async getPunchhRedeemables(): Promise<LegacyPunchhRedeemable[]> {
    return modelsOf(LegacyPunchhRedeemable, await this.ask<object[] | null>('get', '/punchhv2/rewards'));
  }

  async getPunchhUserOffers(): Promise<PunchhReward[]> {
    const { rewards } = await this.ask<{ rewards: object[] | null }>('get', '/punchhv2/offers');
    return modelsOf(PunchhReward, rewards);
  }

  async getPunchhBalance(): Promise<PunchhBalance> {
    return new PunchhBalance(await this.ask<object>('get', '/punchhv2/balance'));
  }

  async purchaseRedeemable(reward: PunchhRedeemable | LegacyPunchhRedeemable): Promise<PunchhRedemption> {
    const id = reward.getPurchaseId();
    const body = reward instanceof PunchhRedeemable ? { reward_id: id } : { redeemable_id: Number(id) };
    const answer = await this.ask<object>('post', '/punchhv2/reward', { body });
    return new PunchhRedemption({ ...answer, redemption_image_url: reward.getImageUri() });
  }

  async createRedemptionFromBankedCurrencyPunchh(amount: number): Promise<PunchhRedemption> {
    const request = { body: { banked_currency: amount } };
    return new PunchhRedemption(await this.ask<object>('post', '/punchhv2/redemptions/banked_currency', request));
  }

  punchhFaceBookConnect(body: { user: { facebook_access_token: string } }): Promise<PunchhAuthResult> {
    return this.startPunchhSession('/punchhv2/facebook', body);
  }

  punchhAppleConnect(body: PunchhAppleConnect): Promise<PunchhAuthResult> {
    return this.startPunchhSession('/apple/signin', body);
  }

  fetchPunchhMessages(): Promise<unknown> {
    return this.ask('get', '/punchhv2/messages');
  }

  fetchPunchhNotifications(): Promise<unknown> {
    return this.ask('get', '/punchhv2/notifications');
  }

  markMessagesReadPunchh(ids: unknown): Promise<unknown> {
    return this.ask('post', '/punchhv2/message_readerships', { body: { user_rich_notifications: ids } });
  }

  getPunchhChallenges(raw: true): Promise<{ challenges: object[] }>;
  getPunchhChallenges(raw?: false): Promise<PunchhChallenge[]>;
  async getPunchhChallenges(raw = false): Promise<unknown> {
    const answer = await this.ask<{ challenges: object[] | null }>('get', '/punchhv2/challenges');
    return raw ? { ...answer, challenges: answer.challenges ?? [] } : modelsOf(PunchhChallenge, answer.challenges);
  }

  getPunchhChallengeById(id: unknown, raw: true): Promise<object>;
  getPunchhChallengeById(id: unknown, raw?: false): Promise<PunchhChallenge>;
  async getPunchhChallengeById(id: unknown, raw = false): Promise<unknown> {
    const answer = await this.ask<object>('get', path`/punchhv2/challenges/${id}`);
    return raw ? answer : new PunchhChallenge(answer);
  }

  protected async exchangeCode(page: string, code: string, redirectUri?: string | null): Promise<User> {
    const query: Pairs = [
      ['redirect_uri', redirectUri ?? ''],
      ['code', code],
    ];
    return new User(await this.ask<object>('get', page, { query }));
  }

  private async startPunchhSession(rest: string, body: object): Promise<PunchhAuthResult> {
    return new PunchhAuthResult(await this.ask<object>('post', rest, { body }));
  }

  private changePunchhUser(user: object): Promise<{ user?: object }> {
    return this.ask('put', '/punchhv2/update', { body: { user } });
  }

  private async readSessionMUser(): Promise<SessionMUser> {
    const query: Pairs = [
      ['user[user_profile]', 'true'],
      ['show_identifiers', 'true'],
      ['expand_incentives', 'true'],
    ];
    return new SessionMUser((await this.ask<{ user: object }>('get', appPath('me'), { query })).user);
  }

  /** Synchronises the member's record with another system. */
  private syncSessionM(body: object): Promise<unknown> {
    return this.ask('post', '/wimbles/sf_sync', { body });
  }

  private async readRewardStores(list: string, body: object): Promise<SessionMRewardStore[]> {
    const { reward_stores: stores } = await this.requestPayload<{ reward_stores: object[] | null }>(
      `${REWARD_STORES}/${list}`,
      body,
    );
    return modelsOf(SessionMRewardStore, stores);
  }

  private async requestPayload<T>(url: string, body: object): Promise<T> {
    return (await this.ask<{ payload: T }>('post', url, { body })).payload;
  }
}

/** Throws a refusal, which SessionM also sends with a success status. */
export function requireSuccess<T extends SessionMAnswer>(answer: T): T {
  if (answer.status !== 'ok') throw new SessionMErrors(answer.errors);
  return answer;
}

/** A path for this brand. */
export function ownPath(name: string): string {
  return path`/${CoreEnvironment.apiClientId}/${name}`;
}

export function clientId(): Pairs {
  return [['clientid', CoreEnvironment.apiClientId ?? '']];
}

function appPath(name: string): string {
  return path`/sessionm/proxy/api/v1/apps/${CoreEnvironment.sessionmApiKey}/${name}`;
}

function sessionMUpdate(profile: LoyaltyContactProfile): object {
  const { contactnumber, accepted_terms } = profile;
  return {
    user: {
      first_name: profile.firstname,
      last_name: profile.lastname,
      email: profile.emailaddress,
      zip: profile.zip,
      dob: profile.birthday,
      ...(contactnumber ? { phone_numbers: [{ phone_number: contactnumber }] } : {}),
      user_profile: {
        favorite_location_1: profile.favorite_location_1,
        loyalty_opt_in: true,
        email_opt_in: profile.opted_in,
        ...filled({ accepted_terms }),
      },
    },
  };
}
