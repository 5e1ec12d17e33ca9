import { Injectable, inject } from '@angular/core';
import { MemberSession } from '../api/member-session.service';
import {
  CacheOptions,
  optionalPair,
  Pairs,
  PlatformClient,
  PlatformMethod,
  PlatformRequest,
} from '../api/platform-client.service';
import { AuthToken, OAuthToken } from '../models/auth-token.model';
import { PendingProfileVerification } from '../models/credential.model';
import { PushTokens } from '../models/device-settings.model';
import { GorvelProfile } from '../models/gorvel-profile.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { User } from '../models/user.model';
import { DeviceInfo } from '../native/device-info.adapter';
import { GorvelSSOProvider, SignInAnswer } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { LoyaltyProviderType, SsoProviderType } from '../settings/provider-kinds';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dispatcher } from '../state/dispatcher';
import { omit } from '../util/omit';
import { isRefusal } from '../util/ordering-failure';
import { socialBody } from './social-body';

type Fields = Record<string, unknown>;

/** Push tokens are in the profile itself or in its `pushTokens`. */
type PushSource = Partial<PushTokens> & { pushTokens?: Partial<PushTokens> | null };

const READ: CacheOptions = { seconds: 600, key: 'gorvel-user' };
const CHANGE: CacheOptions = { ...READ, refresh: true };
/** Sent with a change of the profile, but not part of it. */
const PUSH_FIELDS = ['apnToken', 'gcmToken', 'gcmTokenReadability', 'externalAccounts'];

/** The identity client for version 5 of the platform. */
@Injectable({ providedIn: 'root' })
export class GorvelIDPService implements GorvelSSOProvider {
  private readonly platform = inject(PlatformClient);
  private readonly session = inject(MemberSession);
  private readonly dispatch = dispatcher();
  private readonly state = inject(AppStateSelectors).now;
  private appIdentifier?: string;

  constructor() {
    if (!CoreEnvironment.isMobileApp) return;
    void inject(DeviceInfo)
      .installedApp()
      .then((app) => (this.appIdentifier = app?.id));
  }

  getProvider(): SsoProviderType {
    return SsoProviderType.GORVEL;
  }

  async login(
    credentials: { login?: string | null; email?: string | null; password?: string | null },
    challenge?: string | null,
  ): Promise<User> {
    return this.requestUser('post', '/profiles/login', {
      cache: CHANGE,
      query: optionalPair('challenge_response', challenge),
      body: {
        email: credentials.login || credentials.email,
        password: credentials.password,
        basketId: this.state().basket?.id,
        ...omit(this.getPushTokens(), ['externalAccounts']),
      },
    });
  }

  async createUser(request: object, challenge?: string | null): Promise<User | PendingProfileVerification> {
    const profile = request instanceof GorvelProfile ? request : new GorvelProfile(contactProfile(request));
    const fields = omit<Fields>({ ...profile, ...this.getPushTokens(profile) }, ['pushTokens', 'externalAccounts']);
    const answer = await this.ask<{ userId?: string; deliveryMedium?: string }>('post', '/profiles', {
      cache: CHANGE,
      query: optionalPair('challenge_response', challenge),
      body: this.stripNullValues({ ...fields, basketId: this.state().basket?.id }),
    });
    return answer.deliveryMedium ? new PendingProfileVerification(answer) : new User(answer);
  }

  verifyUser(verification: object): Promise<User> {
    return this.requestUser('post', '/profiles/verify', {
      cache: CHANGE,
      body: this.stripNullValues({ ...verification }),
    });
  }

  /** After a failure that is no refusal, loads the profile to check whether the change was saved. */
  async updateUser(change: object): Promise<User> {
    const profile = change instanceof LoyaltyContactProfile ? new GorvelProfile(change) : change;
    const fields = omit<Fields>({ ...profile, ...this.getPushTokens(profile) }, ['pushTokens', 'pushAccount']);
    if ((change as GorvelProfile).emailOptIn) fields['emailOptIn'] = true;
    const body = this.stripNullValues(fields);
    try {
      return await this.requestUser('put', '/profiles', { cache: CHANGE, body });
    } catch (failure) {
      const now = isRefusal(failure) ? null : await this.getUser(null, true).catch(() => null);
      if (now && hasChanges(now, omit(body, PUSH_FIELDS), this.state().authentication)) return now;
      throw failure;
    }
  }

  /**
   * Renews the token if it is due, or with `force`, after a refusal. Concurrent calls share one request. If another tab
   * has renewed the token meanwhile, uses that one, because this tab may have been inactive.
   */
  async refreshAuthentication(force = false): Promise<User> {
    const known = this.token;
    this.session.loadStoredSession();
    const { authentication, authenticationOauth: session } = this.state();
    if (!session) throw new Error('There is no session to renew.');
    const isRefused = force && known === session.token;
    return isRefused || session.isExpiringSoon() ? this.renew(session.token) : (authentication ?? new User({}));
  }

  getUser(_user?: object | null, force = false): Promise<User> {
    return this.requestUser('get', '/profiles', { cache: force ? CHANGE : READ });
  }

  async updatePassword(change: { currentpassword: string; newpassword: string }): Promise<User> {
    const body = { currentPassword: change.currentpassword, newPassword: change.newpassword };
    await this.ask('post', '/profiles/changepassword', { body });
    return new User(this.state().authentication ?? {});
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.ask('post', '/profiles/resetpassword', { body: { email } });
  }

  getOrCreateFromSocial(social: object, phone?: string | null): Promise<SignInAnswer> {
    const body = { ...socialBody(social, phone), basketId: this.state().basket?.id, ...this.getPushTokens() };
    return this.ask('post', '/profiles/sso', { cache: CHANGE, body });
  }

  connectWithFacebook(social: object): Promise<SignInAnswer> {
    return this.getOrCreateFromSocial(social);
  }

  connectWithApple(social: object): Promise<SignInAnswer> {
    return this.getOrCreateFromSocial(social);
  }

  connectWithGoogle(social: object): Promise<SignInAnswer> {
    return this.getOrCreateFromSocial(social);
  }

  authWithAccessCode(code: string, redirectUri: string): Promise<User> {
    return this.requestUser('get', '/cognito/authorization', {
      cache: READ,
      query: [
        ['code', code],
        ['redirect_uri', redirectUri],
      ],
    });
  }

  /** Members of the platform are never profiles of a loyalty program. */
  checkProfileInstance(): boolean {
    return false;
  }

  /**
   * Sends the member's token, because the app has already deleted it, and push tokens, so that the platform removes
   * this device.
   */
  async logout(user?: Pick<User, 'authToken'> | null): Promise<unknown> {
    const body = this.stripNullValues(this.getPushTokens());
    // An expired token would not end the session on the platform.
    if (user) await this.renewToken(user);
    const headers = bearer(user?.authToken?.token);
    return this.ask('delete', '/profiles/logout', { cache: { clear: 'all' }, headers, body });
  }

  async renewToken(user: Pick<User, 'authToken'>): Promise<void> {
    const session = user.authToken;
    if (!session?.isExpiringSoon()) return;
    const refreshToken = await session.getRefreshToken();
    // Without its own token, the request would get the next member's refresh token from `IdpInterceptor`.
    if (!refreshToken) return;
    const headers = bearer(refreshToken);
    user.authToken = new AuthToken(await this.ask<AuthToken>('post', '/profiles/refresh', { body: {}, headers }));
  }

  async syncProfileToOlo(): Promise<void> {
    // The platform synchronizes profiles itself.
  }

  deleteUser(): Promise<unknown> {
    return this.ask('delete', '/profiles');
  }

  confirmForgotPassword(confirmation: object): Promise<unknown> {
    return this.ask('post', '/profiles/confirmresetpassword', { body: confirmation });
  }

  resendConfirmationCode(email: string): Promise<unknown> {
    return this.ask('post', '/profiles/resendConfirmationCode', { body: { email } });
  }

  /** Push tokens of this device: from `source` if it has them, else the last registered ones. Only phones have any. */
  getPushTokens(source?: PushSource | null): Fields {
    if (!CoreEnvironment.isMobileApp) return {};
    const holders = [source, source?.pushTokens, this.state().pushTokens];
    // `null` is a value, too: it removes the device from the platform's list.
    const apnToken = holders.find((holder) => holder?.apnToken !== undefined)?.apnToken;
    const gcmToken = holders.find((holder) => holder?.gcmToken !== undefined)?.gcmToken;
    if (CoreEnvironment.loyaltyProvider === LoyaltyProviderType.PAYTRONIX) {
      return this.pushAccount(apnToken || gcmToken, source?.pushTokens);
    }
    return { apnToken, gcmToken, gcmTokenReadability: holders.some((holder) => holder?.gcmTokenReadability) };
  }

  /** Removes most empty values from the object itself, because they would clear fields of the profile. */
  stripNullValues<T>(value: T): T {
    if (!value || typeof value !== 'object') return value;
    const fields = value as Fields;
    const kept = ['apnToken', 'gcmToken', ...(CoreEnvironment.apiV5NullableProfileFields ?? [])];
    for (const [name, content] of Object.entries(fields)) {
      const empty = (content === null || content === '') && !kept.includes(name);
      if (empty || (CoreEnvironment.punchh && name === 'favouriteLocationIds')) delete fields[name];
    }
    return value;
  }

  private get token(): string | undefined {
    return this.state().authenticationOauth?.token;
  }

  private async renew(token: string): Promise<User> {
    try {
      const renewed = await this.session.ifSameSession(
        () => this.ask<object>('post', '/profiles/refresh', { body: {}, joins: true }),
        (answer) => this.storeToken(new OAuthToken(answer)),
      );
      if (!renewed) throw new Error('The session ended while it was renewed.');
      return renewed;
    } catch (failure) {
      // The token may be refused because another tab has already renewed it.
      this.session.loadStoredSession();
      if (!this.token || this.token === token) throw failure;
      return this.refreshAuthentication();
    }
  }

  /** Stores the token, unless the member has signed out meanwhile. */
  private storeToken(token: OAuthToken): User | undefined {
    const { authentication, authenticationOauth } = this.state();
    if (!authenticationOauth) return undefined;
    const user = new User(authentication ?? {});
    user.authToken = token;
    // During a sign-in there is a session, but no member yet.
    if (authentication) this.dispatch(Type.AUTHENTICATE, user);
    this.dispatch(Type.AUTHENTICATE_OAUTH, token);
    return user;
  }

  private pushAccount(token?: string | null, own?: Partial<PushTokens> | null): Fields {
    const accountCode = token || own?.fcmToken;
    const appIdentifier = own?.appIdentifier || this.appIdentifier;
    return accountCode ? { externalAccounts: [{ accountCode, appIdentifier, integration: '' }] } : {};
  }

  private async requestUser(method: PlatformMethod, rest: string, request: PlatformRequest): Promise<User> {
    return new User(await this.ask<object>(method, rest, request));
  }

  private ask<T>(method: PlatformMethod, rest: string, request?: PlatformRequest): Promise<T> {
    return this.platform.send(method, `${CoreEnvironment.apiBaseUrl}${rest}`, request);
  }
}

function bearer(token?: string | null): Pairs {
  return optionalPair('Authorization', token && `Bearer ${token}`);
}

function contactProfile(request: object): LoyaltyContactProfile {
  return request instanceof LoyaltyContactProfile ? request : new LoyaltyContactProfile(request);
}

function hasChanges(profile: User, changes: Fields, before?: User | null): boolean {
  const { termsAcceptDate } = profile;
  // An unchanged date is for older terms.
  const termsAndConditions = !!termsAcceptDate && termsAcceptDate !== before?.termsAcceptDate;
  const known: Fields = { ...profile, termsAndConditions };
  return Object.entries(changes).every(([name, value]) => value === undefined || known[name] === value);
}
