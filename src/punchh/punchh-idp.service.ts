/*
 * Signs loyalty members up and in, changes their data, and turns a loyalty session into one on the
 * ordering platform. Sign-up and password sign-in first obtain a `PunchhAuthResult`, then store
 * its member in the app's state and hand the session to `signInToPlatform`. Social sign-in gets
 * such a session from a Facebook or Apple account, and sends other accounts straight to the
 * platform. Loyalty requests go through `ask`, sign-in to the platform through `api`. Some
 * operations of the provider interface have no work to do here and resolve without a request, or
 * refuse.
 */
import { Injectable, inject } from '@angular/core';
import { ApiHelper } from '../core/api/api-helper.service';
import { optionalPair, Pairs } from '../core/api/platform-client.service';
import { accountRequest } from '../core/identity/account-request';
import { NewPassword } from '../core/identity/cognito-session';
import {
  filled,
  punchhPassword,
  punchhUpdate,
  signInToPlatform,
  signInToPunchh,
} from '../core/identity/punchh-session';
import { OAuthToken } from '../core/models/auth-token.model';
import { PunchhLogin, SocialLoginRequest } from '../core/models/credential.model';
import { LoyaltyContactProfile } from '../core/models/loyalty-contact-profile.model';
import { PunchhAppleConnect, PunchhAuthResult } from '../core/models/punchh-auth.model';
import { PunchhUser } from '../core/models/punchh.model';
import { User } from '../core/models/user.model';
import { GorvelSSOProvider } from '../core/providers/sso-provider';
import { CoreEnvironment } from '../core/settings/core-environment';
import { SsoProviderType } from '../core/settings/provider-kinds';
import { AppStateActionType as Type } from '../core/state/app-state';
import { AppStateSelectors } from '../core/state/app-state-selectors.service';
import { dispatcher } from '../core/state/dispatcher';
import { refuse } from '../core/util/app-refusal';
import { Logger } from '../core/util/logger.service';

/** The identity client for loyalty accounts. Signs members in to the ordering platform with the loyalty token. */
@Injectable({ providedIn: 'root' })
export class PunchhIDPService implements GorvelSSOProvider {
  private readonly ask = accountRequest();
  private readonly api = inject(ApiHelper);
  private readonly dispatch = dispatcher();
  private readonly state = inject(AppStateSelectors).now;

  constructor() {
    // The warning is meant for development, so production and apps on the older API skip it.
    if (!CoreEnvironment.supportsAPIv5 || CoreEnvironment.production) return;
    new Logger('PunchhIDPService').warn('PunchhIDPService endpoints are deprecated in api v5');
  }

  getProvider(): SsoProviderType {
    return SsoProviderType.PUNCHH;
  }

  /**
   * Resolves with `undefined` and sends nothing.
   */
  async verifyUser(): Promise<undefined> {
    return undefined;
  }

  /**
   * Creates the member without touching the app's state or the platform. The challenge answer
   * travels in the query, not in the form.
   */
  createUserAPI(form: object, challenge?: string | null): Promise<PunchhAuthResult> {
    return this.startSession('/punchhv2/create', form, optionalPair('challenge_response', challenge));
  }

  /**
   * The literal `true` selects this overload, so the result type follows from the call. A variable
   * of type `boolean` fits neither overload.
   */
  createUser(form: object, challenge: string | null | undefined, createOnly: true): Promise<PunchhAuthResult>;
  createUser(form: object, challenge?: string | null): Promise<User>;
  async createUser(form: object, challenge?: string | null, createOnly = false): Promise<User | PunchhAuthResult> {
    const created = await this.createUserAPI(form, challenge);
    // With `createOnly` the bare loyalty session is returned, and neither the stored member nor
    // the platform session changes.
    return createOnly ? created : this.signIn(created);
  }

  /**
   * Runs two sign-ins in order, since the platform needs the token from the loyalty session. If
   * the loyalty sign-in fails, the platform isn't asked.
   */
  async login(credentials: PunchhLogin, challenge?: string | null): Promise<User> {
    const session = await signInToPunchh(this.ask, credentials, challenge);
    const user = await this.signIn(session);
    // A function, so that the two properties get separate `PunchhUser` objects, and a change to
    // one doesn't replace fields of the other.
    const profile = () => new PunchhUser(session.user);
    return Object.assign(user, { loyaltyProfile: profile(), idpProfile: profile() });
  }

  async updateUser(profile: LoyaltyContactProfile & { sms_subscription?: boolean }): Promise<User> {
    const { gcm_token_readability, sms_subscription } = profile;
    // Later spreads win: the two fields taken from `profile` replace fields of the same name from
    // `punchhUpdate`.
    const user = { ...punchhUpdate(profile), gcm_token_readability, ...filled({ sms_subscription }) };
    const answer = await this.change(user);
    // An answer with a `user` is unwrapped and converted. Without one, the answer itself is
    // returned as it came.
    return asUser(answer.user ? new PunchhUser(answer.user) : answer);
  }

  /** Returns the signed-in member, because these sessions aren't renewed. */
  async refreshAuthentication(): Promise<User> {
    // Builds a new `User` from the state without a request. For a guest the state has no
    // `authentication`, and the result is built from an empty object.
    return new User(this.state().authentication ?? {});
  }

  async getUser(): Promise<User> {
    const answer = await this.ask<{ user?: object }>('get', '/punchhv2/user');
    // Accepts both shapes of answer: `{ user: { first_name: 'Ann' } }` gives the inner record,
    // while a bare `{ first_name: 'Ann' }` is used whole.
    return asUser(new PunchhUser(answer.user ?? answer));
  }

  /**
   * Uses the same update request as `updateUser`, with `punchhPassword` building the fields.
   */
  async updatePassword(change: NewPassword): Promise<User> {
    return asUser(new PunchhUser((await this.change(punchhPassword(change))) as object));
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.ask('post', '/punchhv2/password', { body: { user: { email } } });
  }

  /** Signs in with another service's account. First links a Facebook or Apple account to a loyalty account. */
  async getOrCreateFromSocial(social: PunchhAppleConnect | SocialLoginRequest): Promise<User> {
    const connected = await this.connect(social);
    // The cast holds because `connect` returns null only for a `SocialLoginRequest`. An Apple
    // request yields a session or throws.
    if (!connected) return this.api.authenticateWithSocial(new SocialLoginRequest(social as SocialLoginRequest));
    const user = await signInToPlatform(this.api, connected);
    // The loyalty token is stored after the platform has accepted the session. If
    // `signInToPlatform` rejects, the state keeps its earlier token.
    this.dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken(connected.oauth));
    const profile = () => new PunchhUser(connected.user);
    return Object.assign(user, { loyalty: profile(), idpProfile: profile() });
  }

  connectWithFacebook(body: object): Promise<PunchhAuthResult & User> {
    return this.startSession('/punchhv2/facebook', body) as Promise<PunchhAuthResult & User>;
  }

  connectWithApple(request: object): Promise<PunchhAuthResult & User> {
    return this.startSession('/apple/signin', request) as Promise<PunchhAuthResult & User>;
  }

  /**
   * Refuses a direct link. A Google account can still sign in through `getOrCreateFromSocial`,
   * which passes it to the platform.
   */
  connectWithGoogle(): Promise<never> {
    return refuse('Google SSO Not Supported');
  }

  authWithAccessCode(): Promise<never> {
    return refuse('Not Supported for punchh');
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof PunchhUser;
  }

  logout(user: User): Promise<unknown> {
    return this.api.logout(user);
  }

  /**
   * Sends the request to the platform as given, without first linking a loyalty account.
   */
  syncProfileToOlo(request: SocialLoginRequest): Promise<User> {
    return this.api.authenticateWithSocial(request);
  }

  deleteUser(): Promise<unknown> {
    return this.ask('delete', '/user');
  }

  async confirmForgotPassword(): Promise<void> {
    // The program sends a link.
  }

  async resendConfirmationCode(): Promise<void> {
    // The program sends no confirmation codes.
  }

  private signIn(session: PunchhAuthResult): Promise<User> {
    // The member is in the state before the platform is asked, so a listener can see it before the
    // platform session exists.
    this.dispatch(Type.PUNCHH_USER, new PunchhUser(session.user));
    return signInToPlatform(this.api, session);
  }

  /**
   * Returns a loyalty session, or null if the account has to go to the platform directly.
   */
  private async connect(social: PunchhAppleConnect | SocialLoginRequest): Promise<PunchhAuthResult | null> {
    if (social instanceof PunchhAppleConnect) return this.connectWithApple(social);
    // The comparison is exact and respects case, so `google` gives null here.
    if (social.provider !== 'FACEBOOK') return null;
    return this.connectWithFacebook({ user: { facebook_access_token: social.providertoken } });
  }

  /**
   * Shared by sign-up, Facebook and Apple, so that their callers get the same `PunchhAuthResult`
   * type. Without a query argument an empty list is sent.
   */
  private async startSession(rest: string, body: object, query: Pairs = []): Promise<PunchhAuthResult> {
    return new PunchhAuthResult(await this.ask<object>('post', rest, { query, body }));
  }

  /**
   * Wraps the fields in `user`, as the endpoint expects for both profile and password changes.
   */
  private change(user: object): Promise<{ user?: object }> {
    return this.ask('put', '/punchhv2/update', { body: { user } });
  }
}

/** Callers treat a provider's own record as a `User`. */
function asUser(profile: object): User {
  return profile as User;
}
