/*
 * Signs in, registers and updates members at several account services. `authenticate` picks the
 * service by the class of the credentials, while `createUser`, `updateUser` and `forgotPassword`
 * go by `ssoProvider`, which they read at each call. Work for the ordering platform is passed to
 * `OloIDPService` and much of that for Cognito to `CognitoIDP`. Other requests go through the
 * inherited `ask` or through inherited methods for SessionM, Punchh and codes. Where no service
 * matches, the ordering platform is used.
 */
import { Injectable, inject } from '@angular/core';
import { optionalPair, Pairs, path } from '../api/platform-client.service';
import { CognitoSignUp } from '../models/cognito-sign-up.model';
import { ContactDetails } from '../models/contact.model';
import {
  CognitoLogin,
  CognitoUser,
  PendingAccountConfirmation,
  PunchhLogin,
  SessionMLogin,
  SocialLoginRequest,
  ThanxLogin,
} from '../models/credential.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { PunchhAuthResult } from '../models/punchh-auth.model';
import { SessionMRegistration, SessionMRegistrationRequest } from '../models/sessionm-legacy.model';
import { SignUp } from '../models/sign-up.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { omit } from '../util/omit';
import { CognitoIDP } from './cognito-idp.service';
import { CognitoAnswer, NewPassword, memberUpdate } from './cognito-session';
import { LegacyLoyaltyClient, clientId, ownPath, requireSuccess } from './legacy-loyalty-client.base';
import { OloIDPService } from './olo-idp.service';

/**
 * The calls for the ordering platform need no more of a member than this token, so callers can
 * pass an object without a profile.
 */
type TokenHolder = Pick<User, 'authtoken'>;

/**
 * The older client for members' accounts of all services. Only the sign-in with Azure still needs it, and loads it on
 * demand.
 */
@Injectable({ providedIn: 'root' })
export class GorvelLegacyIDPService extends LegacyLoyaltyClient {
  private readonly olo = inject(OloIDPService);
  private readonly cognito = inject(CognitoIDP);

  azureUserinfo(token: string): Promise<{ contactNumber?: string | null }> {
    // The token comes from the caller and is sent as `Bearer <token>`.
    const headers: Pairs = [['Authorization', `Bearer ${token}`]];
    return this.ask('get', CoreEnvironment.azureUserinfoEndpoint ?? '', { headers });
  }

  getSalesForceProfile(id: string): Promise<unknown> {
    return this.ask('get', path`/users/${id}`);
  }

  wimblesMigration(email: string): Promise<unknown> {
    return this.ask('post', '/wimbles/migration_user', { body: { email } });
  }

  sessionmResetPassword(reset: { id: string; verificationToken: string; password: string }): Promise<unknown> {
    // The service expects other names and a nested body: `id` becomes `user_id` at the top, while
    // the token and the new password go into `updatePassword`.
    const { id: user_id, verificationToken: token, password } = reset;
    return this.ask('post', '/wimbles/completepasswordreset', {
      body: { user_id, updatePassword: { token, password } },
    });
  }

  // Members of the ordering platform

  user(user: TokenHolder): Promise<User> {
    return this.olo.getUser(user);
  }

  logout(user: User): Promise<unknown> {
    return this.olo.logout(user);
  }

  contactDetails(user: TokenHolder): Promise<ContactDetails> {
    return this.olo.contactDetails(user);
  }

  updateUserInOlo(user: TokenHolder, profile: LoyaltyContactProfile): Promise<User> {
    // The order of the arguments changes here: `OloIDPService` takes the profile first and the
    // member second.
    return this.olo.updateUser(profile, user);
  }

  // Members of a Cognito user pool

  async getCognitoUser(): Promise<CognitoUser> {
    const answer = await this.ask<CognitoAnswer>('get', '/cognito/user');
    // The member may be in `cognito` or be the answer itself, so both forms are accepted.
    return new CognitoUser({ ...(answer.cognito ?? answer) });
  }

  authenticateWithCognito(login: CognitoLogin): Promise<User> {
    return this.cognito.login(login);
  }

  authenticateWithCognitoAuthCode(code: string, redirectUri?: string): Promise<User> {
    return this.cognito.authenticateWithCognitoAuthCode(code, redirectUri);
  }

  refreshCognitoAuthorization(refreshToken: string, redirectUri?: string): Promise<User> {
    return this.cognito.refreshAuthenticationAPI(refreshToken, redirectUri);
  }

  createUserWithCognito(form: CognitoSignUp): Promise<User | PendingAccountConfirmation> {
    // The challenge travels inside the form. `createUser` fills in `response` first, and a direct
    // caller has to do that itself.
    return this.cognito.createUser(form, form.response);
  }

  /** Sends fewer fields than the current client. */
  async updateUserCognito(profile: LoyaltyContactProfile): Promise<User> {
    const body = omit(memberUpdate(profile), ['zipcode', 'terms_accept_date', 'gorvel']);
    const answer = await this.ask<CognitoAnswer>('post', '/cognito/updateUser', { body });
    // `access_token` is set after the `User` is built, from `providertoken`. It is undefined if
    // the answer has none, so callers cannot rely on it.
    return Object.assign(new User(answer), { access_token: answer.providertoken });
  }

  resetPasswordCognito(change: NewPassword): Promise<unknown> {
    return this.cognito.resetPasswordCognito(change);
  }

  forgotPasswordCognito(email: string): Promise<unknown> {
    return this.cognito.forgotPassword(email);
  }

  authenticateWithThanx({ code }: ThanxLogin): Promise<User> {
    return this.exchangeCode('/thanx/authorization', code ?? '', CoreEnvironment.thanxRedirectUri);
  }

  // The service depends on the credentials or the settings

  async authenticate(credentials: object, challenge?: string | null): Promise<User> {
    // The checks use `instanceof`, so the caller has to build the right class. An object such as
    // `{ login: 'ann' }` passes all of them and is sent to `/users/authenticate`, whatever
    // `ssoProvider` says. The challenge is passed on for Punchh and for that last request.
    if (credentials instanceof ThanxLogin) return this.authenticateWithThanx(credentials);
    if (credentials instanceof SessionMLogin) return this.authenticateWithSessionm(credentials);
    if (credentials instanceof PunchhLogin) return this.authenticateWithPunchh(credentials, challenge);
    if (credentials instanceof SocialLoginRequest) return this.api.authenticateWithSocial(credentials);
    if (credentials instanceof CognitoLogin) return this.authenticateWithCognito(credentials);
    const request = { query: optionalPair('challenge_response', challenge), body: credentials };
    // This answer wraps the member in `user`, whereas `/users/create` below returns the member
    // directly.
    return new User((await this.ask<{ user: object }>('post', '/users/authenticate', request)).user);
  }

  /**
   * The result depends on the service: credentials from SessionM, a `PunchhAuthResult`, a member,
   * or a pending confirmation from Cognito. Callers have to tell them apart before they treat the
   * result as a signed-in member.
   */
  async createUser(form: object, challenge?: string | null) {
    const query = optionalPair('challenge_response', challenge);
    switch (CoreEnvironment.ssoProvider) {
      case SsoProviderType.SESSIONM:
        return this.registerAtSessionM(form);
      case SsoProviderType.PUNCHH:
        return new PunchhAuthResult(await this.ask<object>('post', '/punchhv2/create', { query, body: form }));
      case SsoProviderType.COGNITO:
        // Leaves the `switch`, so that any other form is registered at the ordering platform,
        // although the provider is Cognito.
        if (!(form instanceof CognitoSignUp)) break;
        // Changes the caller's own form and replaces a `response` that it already had, with null
        // if there is no challenge.
        form.response = challenge ?? null;
        return this.createUserWithCognito(form);
    }
    return new User(await this.ask<object>('post', '/users/create', { body: form }));
  }

  updateUser(user: TokenHolder, atProvider: boolean, profile: LoyaltyContactProfile) {
    // With `atProvider` false, the whole expression is false and matches no provider, so `default`
    // updates the member at the ordering platform. A provider that is not listed ends there, too.
    // `user` is needed for that branch alone.
    switch (atProvider && CoreEnvironment.ssoProvider) {
      case SsoProviderType.SESSIONM:
        return this.updateUserInSessionM(profile);
      case SsoProviderType.PUNCHH:
        return this.updateUserInPunchh(profile);
      case SsoProviderType.COGNITO:
        return this.updateUserCognito(profile);
      default:
        return this.updateUserInOlo(user, profile);
    }
  }

  forgotPassword(email: string): Promise<unknown> {
    const { ssoProvider, sessionmUseOauth } = CoreEnvironment;
    if (ssoProvider === SsoProviderType.COGNITO) return this.forgotPasswordCognito(email);
    if (ssoProvider === SsoProviderType.PUNCHH)
      return this.ask('post', '/punchhv2/password', { body: { user: { email } } });
    // SessionM handles the reset itself only without OAuth. With `sessionmUseOauth` set, the
    // request falls through to the ordering platform, which expects the address as `emailaddress`
    // and not as `email`.
    if (ssoProvider === SsoProviderType.SESSIONM && !sessionmUseOauth) {
      return this.ask('post', '/sessionm/passwordreset', { body: { email, send_email: true } });
    }
    return this.ask('post', '/users/forgotpassword', { body: { emailaddress: email } });
  }

  /** Returns the credentials for the first sign-in. */
  private async registerAtSessionM(form: object): Promise<SessionMLogin> {
    const answer = await this.ask<object>('post', ownPath('register'), { query: clientId(), body: form });
    // `requireSuccess` has to come before the answer is used, because a refusal can arrive with a
    // success status. It then throws, and no credentials are returned for an account that does not
    // exist.
    const { user } = new SessionMRegistration(requireSuccess(answer));
    const isOwn = form instanceof SessionMRegistrationRequest;
    // The password is taken from the form and depends on its class: nested in `user` for a
    // `SessionMRegistrationRequest`, at the top for a `SignUp`. Any other form gives null, so the
    // returned credentials then hold no password.
    const password = isOwn ? form.user.password : form instanceof SignUp ? form.password : null;
    // The email is the one that the service registered, not the one from the form, and is
    // undefined if the answer has no `user`.
    return new SessionMLogin({ email: user?.email, password });
  }
}
