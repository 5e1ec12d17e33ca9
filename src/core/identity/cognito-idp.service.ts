import { Injectable, inject } from '@angular/core';
import { ApiHelper } from '../api/api-helper.service';
import { MemberSession } from '../api/member-session.service';
import { Pairs, path } from '../api/platform-client.service';
import { OAuthToken } from '../models/auth-token.model';
import { CognitoSignUp } from '../models/cognito-sign-up.model';
import { CognitoLogin, CognitoUser, PendingAccountConfirmation, SocialLoginRequest } from '../models/credential.model';
import { FederationProvider } from '../models/federation-provider';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { User } from '../models/user.model';
import { GorvelSSOProvider, SignInAnswer } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { AppStateActionType as Type } from '../state/app-state';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { dispatcher } from '../state/dispatcher';
import { refuse } from '../util/app-refusal';
import { nowAt } from '../util/date';
import { accountRequest } from './account-request';
import {
  CognitoAnswer,
  CognitoConfirmation,
  CognitoMember,
  HostedPage,
  NewPassword,
  PasswordReset,
  memberUpdate,
  renewedMember,
  withTimes,
} from './cognito-session';

/** The identity client for platforms before version 5, whose members are in a Cognito user pool. */
@Injectable({ providedIn: 'root' })
export class CognitoIDP implements GorvelSSOProvider {
  private readonly ask = accountRequest();
  private readonly api = inject(ApiHelper);
  private readonly session = inject(MemberSession);
  private readonly dispatch = dispatcher();
  private readonly state = inject(AppStateSelectors).now;

  getProvider(): SsoProviderType {
    return SsoProviderType.COGNITO;
  }

  async login({ email, password, response }: CognitoLogin): Promise<CognitoMember> {
    const answer = await this.ask<CognitoAnswer>('post', '/cognito/login', {
      query: challenge(response),
      body: { redirect_uri: CoreEnvironment.cognitoRedirectUri, email, password },
    });
    if (answer.pendingMigration) throw answer;
    const { cognito, idp_source: source, code } = answer;
    if (!cognito && (source ?? SsoProviderType.COGNITO) === SsoProviderType.COGNITO) {
      return this.authenticateWithCognitoAuthCode(code!);
    }
    // `answer.user` doesn't contain the session, so add it.
    const session = cognito && { cognito: withTimes(cognito) };
    return Object.assign(new User(answer.user ?? answer), session, source && { idp_source: source });
  }

  async createUser(request: object, response: string | null = null): Promise<User | PendingAccountConfirmation> {
    if (!(request instanceof CognitoSignUp)) return refuse('create must be instanceof CognitoSignUp');
    request.response = response;
    const query = challenge(response);
    const answer = await this.ask<CognitoAnswer>('post', '/cognito/create', { query, body: request });
    const waits = answer.cognito ?? (answer.confirmationCodeDestination && answer);
    return waits ? new PendingAccountConfirmation(waits) : new User(answer);
  }

  async verifyUser(): Promise<undefined> {
    return undefined;
  }

  async updateUser(profile: object): Promise<User> {
    const body = profile instanceof LoyaltyContactProfile ? memberUpdate(profile) : undefined;
    const answer = await this.ask<CognitoAnswer>('post', '/cognito/updateUser', { body });
    const idpProfile = answer.cognito ? new CognitoUser({ ...answer.cognito }) : null;
    return Object.assign(new User(answer), { access_token: answer.providertoken, idpProfile });
  }

  /** Renews the session if it expires within five minutes. */
  async refreshAuthentication(): Promise<User> {
    const { authentication, authenticationOauth: token } = this.state();
    const known = authentication ?? new User({});
    const { expires_at: end, cognito }: Partial<OAuthToken & CognitoMember> = token ?? {};
    if (end && minute(nowAt().unix()) + 5 < minute(end)) return known;
    const refreshToken = (cognito ?? token)?.refresh_token;
    if (CoreEnvironment.ssoProvider === SsoProviderType.COGNITO && refreshToken) return this.renew(refreshToken);
    return this.idpSourceIsCognito() ? refuse('No refresh token found') : known;
  }

  /** Returns the member's data from the user pool, or the stored user if the pool doesn't have them. */
  async getUser(): Promise<User> {
    if (!this.idpSourceIsCognito()) return this.state().authentication as User;
    const read = async () => {
      const answer = await this.ask<CognitoAnswer>('get', '/cognito/user');
      const { loyalty } = answer;
      return new CognitoUser({ ...(answer.cognito ?? answer), ...(loyalty && { loyalty }) });
    };
    const { payload } = await this.session.putOwn(Type.COGNITO_USER, read);
    return payload as Partial<User> as User;
  }

  updatePassword(change: NewPassword): Promise<User> {
    return this.resetPasswordCognito(change);
  }

  forgotPassword(email: string): Promise<unknown> {
    const user = { email, redirect_uri: CoreEnvironment.cognitoRedirectUri };
    return this.ask('post', '/cognito/forgotPassword', { body: { user } });
  }

  /** For a provider's name, returns the URL of its sign-in page. */
  getOrCreateFromSocial(social: object | string): Promise<SignInAnswer & Partial<HostedPage>> {
    if (social instanceof SocialLoginRequest) return this.api.authenticateWithSocial(social);
    return this.federatedSignInWithCognito(social);
  }

  connectWithFacebook(provider: object | string, redirectUri?: string): Promise<HostedPage> {
    return this.federatedSignInWithCognito(provider, redirectUri);
  }

  connectWithApple(provider: object | string, redirectUri?: string): Promise<HostedPage> {
    return this.federatedSignInWithCognito(provider, redirectUri);
  }

  connectWithGoogle(provider: object | string, redirectUri?: string): Promise<HostedPage> {
    return this.federatedSignInWithCognito(provider, redirectUri);
  }

  authWithAccessCode(code: string, redirectUri?: string): Promise<User> {
    return this.authenticateWithCognitoAuthCode(code, redirectUri);
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof CognitoUser;
  }

  logout(user: User): Promise<unknown> {
    return this.api.logout(user);
  }

  syncProfileToOlo(social: SocialLoginRequest): Promise<User> {
    return this.idpSourceIsCognito() ? this.api.authenticateWithSocial(social) : this.getUser();
  }

  deleteUser(): Promise<unknown> {
    return this.ask('delete', '/user');
  }

  async confirmForgotPassword(): Promise<void> {
    // See `confirmForgotPasswordCognito`.
  }

  async resendConfirmationCode(): Promise<void> {
    // See `resendCognitoConfirmation`.
  }

  /** Exchanges the code of a sign-in for the member, with the session in `cognito`. */
  async authenticateWithCognitoAuthCode(
    code: string,
    redirectUri = CoreEnvironment.cognitoRedirectUri,
  ): Promise<CognitoMember> {
    return this.requestMember([
      ['code', code],
      ['redirect_uri', redirectUri ?? ''],
    ]);
  }

  async refreshAuthenticationAPI(
    refreshToken: string,
    redirectUri = CoreEnvironment.cognitoRedirectUri,
  ): Promise<CognitoMember> {
    return this.requestMember([
      ['grant_type', 'refresh_token'],
      ['refresh_token', refreshToken],
      ['redirect_uri', redirectUri ?? ''],
    ]);
  }

  /** Returns the URL of the provider's sign-in page. */
  async federatedSignInWithCognito(
    provider: unknown,
    redirectUri = CoreEnvironment.cognitoCallbackRedirectUri,
  ): Promise<HostedPage> {
    const isKnown = Object.values<unknown>(FederationProvider).includes(provider);
    if (!isKnown) return refuse('Invalid federated provider');
    return this.ask('get', path`/cognito/oauth2/${provider}`, { query: [['redirect_uri', redirectUri ?? '']] });
  }

  confirmForgotPasswordCognito(reset: PasswordReset): Promise<unknown> {
    const { code, email, password, deliveryMedium = null, codeDestination = null } = reset;
    const redirect_uri = CoreEnvironment.cognitoRedirectUri;
    const body = { redirect_uri, code, email, password, confirmPassword: password, deliveryMedium, codeDestination };
    return this.ask('post', '/cognito/confirmForgotPassword', { body });
  }

  resetPasswordCognito({ currentpassword: currentPassword, newpassword: password }: NewPassword): Promise<User> {
    return this.ask('post', '/cognito/changePassword', {
      body: { currentPassword, password, confirmPassword: password },
    });
  }

  /** The response contains a code for `authenticateWithCognitoAuthCode`. */
  confirmWithCognito(body: CognitoConfirmation, code?: string): Promise<{ code: string }> {
    return this.ask('post', '/cognito/confirm' + (code ? path`/${code}` : ''), { body });
  }

  resendCognitoConfirmation(email: string): Promise<unknown> {
    return this.ask('post', '/cognito/resendConfirmationCode', { body: { email } });
  }

  /** Whether the member is in the user pool, not only in the ordering platform. */
  idpSourceIsCognito(): boolean {
    const { authentication, authenticationOauth } = this.state();
    const member = authentication as CognitoMember | null | undefined;
    const source = member?.idp_source ?? (member?.idpProfile as CognitoMember | null | undefined)?.idp_source;
    return !!authenticationOauth?.refresh_token && (!source || source === SsoProviderType.COGNITO);
  }

  private async requestMember(query: Pairs): Promise<CognitoMember> {
    const answer = await this.ask<CognitoAnswer>('get', '/cognito/authorization', { query });
    const user = new User(await this.ask<object>('get', path`/users/${answer.authtoken}`));
    return Object.assign(user, { access_token: answer.providertoken, cognito: withTimes(answer.cognito) });
  }

  /** Rejects if the member signs out in the meantime. */
  private async renew(refreshToken: string): Promise<User> {
    const renewed = await this.session.ifSameSession(
      () => this.refreshAuthenticationAPI(refreshToken),
      (answer) => {
        const { user, token } = renewedMember(this.state().authentication, answer, refreshToken);
        this.dispatch(Type.AUTHENTICATE_OAUTH, token);
        return user;
      },
    );
    return renewed ?? refuse('The session ended while it was renewed.');
  }

  // For other brands.
  userMigration(body: object): Promise<unknown> {
    return this.ask('post', '/user/migrate', { body });
  }
}

/** Contains the text "null" if there was no challenge. */
function challenge(answer: string | null): Pairs {
  return [['challenge_response', String(answer)]];
}

function minute(time: number): number {
  return Math.floor(time / 60);
}
