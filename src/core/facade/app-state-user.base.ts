import { inject } from '@angular/core';
import { exhaustMap, firstValueFrom } from 'rxjs';
import { TOKEN_REFUSED } from '../api/bearer-token';
import { SessionEnd } from '../api/session-end.service';
import { AuthToken, OAuthToken } from '../models/auth-token.model';
import { ModelData } from '../models/base.model';
import { AppleSignInRequest, CognitoUser, PunchhSignUp, SocialLoginRequest } from '../models/credential.model';
import { User } from '../models/user.model';
import { LoyaltyProfile } from '../providers/loyalty-provider';
import { GorvelSSOProvider, SignInAnswer } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { LoyaltyProviderType, SsoProviderType } from '../settings/provider-kinds';
import { AppStateActionType as Type } from '../state/app-state';
import { ownLeftBasket } from '../state/app-state.reducer';
import { Dispatched } from '../state/dispatcher';
import { AccountLoginEvent, GenericTrackingEvent } from '../state/event.models';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { memberKey } from '../state/member';
import { refuse } from '../util/app-refusal';
import { within } from '../util/within';
import { tellGuest } from './alerts';
import { AppStateMovesBase } from './app-state-moves.base';
import { LONGEST_WAIT, queued } from './queued.decorator';
import { providerCredentials } from './provider-credentials';

export type UserAction = Dispatched<User>;

/** A profile, maybe with the loyalty member in `loyalty` or `user`. */
export type LoyaltySource = { loyalty?: LoyaltySource | null; user?: object | null; access_token?: string | null };
type OlderSignIn = Partial<User> & LoyaltySource & { idp_source?: string; [provider: string]: unknown };

/** Data that another site or provider sends with its member. */
interface OAuthAnswer {
  access_token?: string | null;
  contactnumber?: string | null;
  contactdetails?: string | null;
  phone?: string | null;
}

/** The response to a token exchange: a member with a token, or the token itself. */
type TokenAnswer = ModelData<OAuthToken> & { authToken?: AuthToken };

/** A session of the older sign-in. */
interface OlderToken {
  provider: 'olo' | 'cognito';
  token: string | null;
  refreshToken?: string | null;
  expiresAt?: number;
}

/** The part of `AppStateActions` for signing in and out, and for the member's session. */
export abstract class AppStateUserBase extends AppStateMovesBase {
  abstract getRecentOrders(force?: boolean): Promise<unknown>;
  abstract getSessionMUser(): Promise<unknown>;
  abstract getContactDetails(): Promise<unknown>;

  private readonly localActions = inject(LocalAppStateActions);

  /** The service with the members' accounts, which signs out and loads profiles. */
  private get accounts(): GorvelSSOProvider {
    return CoreEnvironment.supportsAPIv5 ? this.gorvelSSOProvider : this.oloIDPService;
  }

  constructor() {
    super();
    const signOut = () => this.tryTo('leave the ended session', () => this.leaveEndedSession());
    // Several requests may report the same ended session.
    inject(SessionEnd).ended.pipe(exhaustMap(signOut)).subscribe();
  }

  async authenticate(
    credentials: object,
    challenge?: string | null,
    provider?: string | null,
    isSocial = false,
  ): Promise<UserAction | undefined> {
    const social = () =>
      new SocialLoginRequest({
        provider: provider || SocialLoginRequest.PROVIDER_GOOGLE,
        providertoken: (credentials as { authToken?: string }).authToken,
      });
    const ready = providerCredentials(isSocial ? social() : credentials, challenge);
    if (ready instanceof PunchhSignUp) throw 'punchh_signup';
    const type = (ready as { provider?: string } | null)?.provider || 'email';
    try {
      const action = await this.signInWith(() => this.gorvelSSOProvider.login(ready, challenge));
      this.reportSignIn(type, true);
      return action;
    } catch (failure) {
      this.reportSignIn(type, false);
      return this.fail(failure);
    }
  }

  /** Signs in with another site's account. The response may only contain the next step. */
  async getOrCreateFromSocial(social: object, phone?: string | null): Promise<SignInAnswer | UserAction | undefined> {
    const { provider } = social as { provider?: string | null };
    const type = provider?.toLowerCase() || (social instanceof AppleSignInRequest ? 'apple' : 'sso');
    try {
      let answer: SignInAnswer | undefined;
      const request = () => this.gorvelSSOProvider.getOrCreateFromSocial(social, phone);
      const action = await this.signInWith(async () => (answer = await request()));
      this.reportSignIn(type, true);
      return CoreEnvironment.supportsAPIv5 ? answer : action;
    } catch (failure) {
      this.reportSignIn(type, false);
      throw failure;
    }
  }

  /** Signs in with the response to a request. Returns `undefined` if the session has ended meanwhile. */
  async signInWith(request: () => Promise<SignInAnswer>): Promise<UserAction | undefined> {
    const action = await this.assigning(request, (answer, facade) => facade.authSuccess(answer));
    // The next page may be another restaurant's menu, which asks before it moves the bag from the last sign-out.
    if (ownLeftBasket(this.state)) await within(LONGEST_WAIT, this.knownBasket()).catch(() => undefined);
    return action;
  }

  /** Stores the signed-in member. Returns `undefined` without a token. */
  async authSuccessV5(result: SignInAnswer): Promise<UserAction | undefined> {
    if (!result.authToken) return undefined;
    // Copy the member, because `result` may be the object in the state.
    const user = new User(result);
    this.leaveOtherMember(user);
    this.dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken(user.authToken));
    const action = this.dispatch(Type.AUTHENTICATE, user);
    if (CoreEnvironment.loyaltyProvider) this.inBackground('load points', (facade) => facade.addLoyaltyProfile(user));
    // The platform may have assigned the basket to the member. Without food, restore the bag from the last sign-out.
    const isOnlyOne = this.state.basket && !ownLeftBasket(this.state);
    this.inBackground('reload the bag', (facade) => (isOnlyOne ? facade.getBasket(true) : facade.refreshBasket()));
    return action;
  }

  async authSuccess(result: SignInAnswer): Promise<UserAction | undefined> {
    if (CoreEnvironment.supportsAPIv5) return this.authSuccessV5(result);
    const answer = result as OlderSignIn;
    const user = answer.loyaltyProfile
      ? new User(answer)
      : await this.oloIDPService.getUser({ authtoken: answer.authtoken ?? null });
    this.leaveOtherMember(user);
    const section = answer[this.gorvelSSOProvider.getProvider().toLowerCase()] as object | undefined;
    if (answer.access_token || answer.authtoken || section) {
      const token = new OAuthToken({ ...(section ?? answer), token: answer.authtoken ?? undefined });
      this.dispatch(Type.AUTHENTICATE_OAUTH, token);
    }
    if (CoreEnvironment.salesForceProfile) await this.getSfProfile();
    const member = answer.idp_source !== SsoProviderType.OLO && (await this.addIdpProfile(user, answer));
    const wasGuest = !this.state.authentication;
    const action = this.dispatch(Type.AUTHENTICATE, user);
    if (member) this.inBackground('load points', (facade) => facade.addLoyaltyProfile(member));
    if (wasGuest) await this.tryTo('copy the bag for a member', () => this.initializeBasket());
    return action;
  }

  async authenticateWithSocial(answer: OAuthAnswer): Promise<UserAction> {
    const { access_token: token, contactnumber, contactdetails, phone } = answer;
    const request = new SocialLoginRequest({
      providertoken: token,
      contactnumber: contactnumber || contactdetails || phone,
      provider: CoreEnvironment.oauthProvider,
    });
    return this.withSiteToken(answer, async () => {
      const user = new User(await this.gorvelSSOProvider.getOrCreateFromSocial(request));
      if (user.authToken) this.dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken(user.authToken));
      return this.authenticateWithSocialSuccess(user);
    });
  }

  async authenticateWithSocialSuccess(user: User): Promise<UserAction> {
    if (CoreEnvironment.ssoProvider) await this.gorvelSSOProvider.getUser(user);
    if (CoreEnvironment.salesForceProfile) await this.getSfProfile();
    await this.initializeBasket();
    const action = this.dispatch(Type.AUTHENTICATE, user);
    this.reportSignIn('sso', true);
    return action;
  }

  /** Signs in a member who is already signed in on another site. */
  async siteTransferAuth(answer: OAuthAnswer): Promise<UserAction> {
    const { access_token: providertoken } = answer;
    const request = new SocialLoginRequest({ providertoken, provider: CoreEnvironment.oauthProvider });
    return this.withSiteToken(answer, async () => {
      if (CoreEnvironment.sessionm) await this.getSessionMUser();
      const user = await this.oloIDPService.getOrCreateFromSocial(request);
      await this.getRecentOrders();
      return this.dispatch(Type.AUTHENTICATE, user);
    });
  }

  /**
   * Exchanges an older session for a platform token. Signs out if the platform refuses the tokens. After another
   * failure, the session stays for a retry.
   */
  async tokenSwap(tokens: OlderToken[]): Promise<true> {
    if (!tokens.length) return true;
    try {
      const url = `${CoreEnvironment.apiBaseUrl}/profiles/token-exchange`;
      const request = this.apiHelper.gorvelRequest<TokenAnswer>({ method: 'post', url, body: { tokens } });
      const answer = await firstValueFrom(request);
      const token = new OAuthToken(answer.authToken ?? answer);
      const { authentication } = this.state;
      if (authentication && token.token) {
        this.dispatch(Type.AUTHENTICATE, new User({ ...authentication, authToken: token }));
        this.dispatch(Type.AUTHENTICATE_OAUTH, token);
      }
    } catch (failure) {
      await this.signOutIfRefused(failure);
    }
    return true;
  }

  /** Renews the token if it expires soon, or with `force` if the platform has refused it. Never throws. */
  async refreshAuthentication(force?: boolean): Promise<void> {
    if (!this.state.authentication) return;
    const { loyaltyProvider, ssoProvider, supportsAPIv5 } = CoreEnvironment;
    const isCognito = ssoProvider === SsoProviderType.COGNITO;
    const renew = () => this.gorvelSSOProvider.refreshAuthentication(force);
    try {
      await this.session.ifSameSession(renew, async (answer) => {
        // Without a renewal, keep the stored session, which has more data than the member.
        const isRenewed = answer !== this.state.authentication;
        const user = new User(answer);
        this.dispatch(Type.AUTHENTICATE, this.addKnownParts(user, user.authToken));
        if (loyaltyProvider === LoyaltyProviderType.PUNCHH && !isCognito && !supportsAPIv5) {
          await this.gorvelLoyaltyProvider.getLoyaltyProfile(null, '0');
        }
        await this.getContactDetails();
        if (isCognito && isRenewed) await this.authSuccess(user);
      });
    } catch (failure) {
      await this.signOutIfRefused(failure);
    }
  }

  /** Loads the member's profile again. */
  async refreshGorvelUser(): Promise<void> {
    const known = this.state.authentication;
    if (!known) return;
    try {
      await this.session.ifSameSession(
        () => this.readProfile(known),
        (user) => this.dispatch(Type.AUTHENTICATE, this.addKnownParts(user)),
      );
    } catch (failure) {
      if (!CoreEnvironment.supportsAPIv5) await this.signOutIfRefused(failure);
      throw failure;
    }
  }

  /** Removes the member's data at once, but not the last order. The change of the basket is queued. */
  async clearAuthentication(keepRemote = false): Promise<void> {
    const user = this.state.authentication;
    if (user && !keepRemote) this.inBackground('end the session', (facade) => facade.endSession(user));
    this.forgetMember();
    const logout = { event: 'logout', params: { user_id: null } };
    this.eventStateActions.genericEvent(new GenericTrackingEvent(logout));
    await this.removeMembersBasket();
  }

  forgetMember(): void {
    this.session.end();
  }

  /**
   * Signs out, and also removes the last order, which stays visible if a session only expires. The next guest gets
   * suggestions that this one has seen. A kiosk calls this after each guest, also without a member.
   */
  async userLoggedOut(): Promise<void> {
    this.localActions.forgetVisitedPages();
    this.dispatch(Type.USER_LOGGED_OUT, undefined);
    const cleared = this.clearAuthentication();
    this.clearErrors();
    // Don't wait, because an order may be under way.
    this.inBackground('remove the last order', async () => {
      await cleared;
      this.dispatch(Type.SET_LAST_SESSION_ORDER, null);
    });
  }

  async getCognitoUser(): Promise<User> {
    const read = () => this.gorvelSSOProvider.getUser() as Promise<User & CognitoUser>;
    const { payload: user } = await this.session.putOwn(Type.COGNITO_USER, read);
    const member = (user as LoyaltySource).loyalty?.user;
    if (member) void this.loadLoyaltyProfile(member);
    return user;
  }

  /** Replaces the member's basket with a copy for the guest, or removes it, for example if it may become an order. */
  @queued
  protected async removeMembersBasket(): Promise<void> {
    const { basket } = this.state;
    if (!basket) return;
    if (!this.orders.isFollowed(basket.id)) await this.tryTo('copy the bag for a guest', () => this.initializeBasket());
    if (this.state.basket?.id === basket.id) this.clearBasket();
  }

  protected async signOutIfRefused(failure: unknown): Promise<void> {
    const isRefused = TOKEN_REFUSED.includes(this.getStatusCode(failure) ?? 0);
    // If the member has signed out meanwhile, the bag already belongs to a guest.
    if (isRefused && this.state.authentication) await this.leaveEndedSession();
  }

  /** Signs out after the session has ended, and shows one alert on any page. */
  private async leaveEndedSession(): Promise<void> {
    const text = 'Your session has ended. Please sign in again.';
    if (this.state.authentication) void tellGuest(this, { title: 'Sign In', text });
    await this.clearAuthentication(true);
  }

  /** Loads the loyalty profile. Never throws, because the app works without it. */
  protected async loadLoyaltyProfile(member?: object | null): Promise<LoyaltyProfile | null | undefined> {
    try {
      return await this.gorvelLoyaltyProvider.getLoyaltyProfile(member, '0');
    } catch (failure) {
      this.loggerService.error('failed to find associated profile for user: ', failure);
      return undefined;
    }
  }

  /** Adds the known parts to a new profile, which may lack them or have an older token. */
  protected addKnownParts(user: User, token = this.state.authentication?.authToken): User {
    const known = this.state.authentication;
    user.authToken = token ?? user.authToken;
    user.idpProfile ??= known?.idpProfile;
    user.loyaltyProfile ??= known?.loyaltyProfile;
    return user;
  }

  /** Ends the session on the platform. First waits for the outcome of all orders, which needs the member's token. */
  private async endSession(member: User): Promise<void> {
    // The member is removed from the state at once. This copy keeps the token, also a renewed one.
    const user = new User(member);
    // Don't wait with the older API, because it needs the token in the state, which is cleared next.
    if (CoreEnvironment.supportsAPIv5) await this.orders.settle(user);
    await this.accounts.logout(user);
  }

  private async readProfile(known: User): Promise<User> {
    const { ssoProvider, supportsAPIv5 } = CoreEnvironment;
    const user = await this.accounts.getUser(known, true);
    if (ssoProvider === SsoProviderType.OLO) return user;
    const idpProfile = await this.gorvelSSOProvider.getUser(user, !supportsAPIv5);
    user.idpProfile = idpProfile;
    user.loyaltyProfile = await this.loadLoyaltyProfile(idpProfile);
    return user;
  }

  /** Loads the new member's points. No sign-in waits for this, because the loyalty service may not respond. */
  private async addLoyaltyProfile(member: object): Promise<void> {
    await this.session.ifSameSession(
      () => this.loadLoyaltyProfile(member),
      (loyaltyProfile) => {
        const { authentication } = this.state;
        if (!authentication || !loyaltyProfile) return;
        this.dispatch(Type.AUTHENTICATE, Object.assign(new User(authentication), { loyaltyProfile }));
      },
    );
  }

  /** Adds the identity provider's profile. Returns the record of the loyalty program's member, if there is one. */
  private async addIdpProfile(user: User, answer: OlderSignIn): Promise<object | null> {
    const idpProfile = user.idpProfile ?? answer.idpProfile ?? (await this.gorvelSSOProvider.getUser(answer, true));
    const { loyalty, ...profile } = { ...(idpProfile as LoyaltySource) };
    // Don't copy the profile, because `checkProfileInstance` checks its class.
    const source =
      (user as LoyaltySource).loyalty ?? answer.loyalty ?? loyalty ?? (idpProfile as LoyaltySource | null) ?? {};
    const isMember = this.gorvelLoyaltyProvider.checkProfileInstance(source);
    const member = source.user ?? (isMember ? source : null);
    if (source.access_token) this.dispatch(Type.AUTHENTICATE_OAUTH_LOYALTY, new OAuthToken({ ...source }));
    user.idpProfile = profile;
    return member;
  }

  /** Signs in with another site's token, which is stored during the sign-in. A failure restores the previous token. */
  private async withSiteToken(answer: OAuthAnswer, signIn: () => Promise<UserAction>): Promise<UserAction> {
    const { authenticationOauth: before = null } = this.state;
    if (answer.access_token) this.dispatch(Type.AUTHENTICATE_OAUTH, new OAuthToken({ ...answer }));
    try {
      return await signIn();
    } catch (failure) {
      this.dispatch(Type.AUTHENTICATE_OAUTH, before);
      throw failure;
    }
  }

  /** If another member signs in without a sign-out, first removes the previous member's data, bag and last order. */
  private leaveOtherMember(next: User): void {
    const known = this.state.authentication;
    if (!known || memberKey(known) === memberKey(next)) return;
    this.forgetMember();
    this.dispatch(Type.SET_LAST_SESSION_ORDER, null);
    this.clearBasket();
  }

  private reportSignIn(type: string, success: boolean): void {
    this.eventStateActions.accountLogin(new AccountLoginEvent({ type, success }));
  }

  // For other brands.

  /** For brands that move members from an older account system. */
  migrateUser(email?: string): Promise<never>;
  migrateUser(): Promise<never> {
    return Promise.reject();
  }

  getSfProfile(token?: unknown): Promise<never>;
  getSfProfile(): Promise<never> {
    return refuse('getSFProfile is deprecated');
  }

  async refreshSessionMAuthentication(): Promise<void> {
    // Does nothing by default.
  }

  async refreshToken(): Promise<void> {
    if (CoreEnvironment.ssoProvider === SsoProviderType.SESSIONM) await this.refreshSessionMAuthentication();
  }
}
