import { Injectable, inject } from '@angular/core';
import { ApiHelper } from '../api/api-helper.service';
import { optionalPair, path } from '../api/platform-client.service';
import { ContactDetails, ContactOptions } from '../models/contact.model';
import { Login, SocialLoginRequest } from '../models/credential.model';
import { SignUp } from '../models/sign-up.model';
import { User } from '../models/user.model';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { SsoProviderType } from '../settings/provider-kinds';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { refuse } from '../util/app-refusal';
import { accountRequest } from './account-request';

/** A signed-in user, known to the ordering platform by this token. */
type TokenHolder = Pick<User, 'authtoken'>;

interface ProfileChange {
  firstname?: string | null;
  lastname?: string | null;
  emailaddress?: string | null;
  contactnumber?: string | null;
}

/** The identity client for the ordering platform's own accounts, which version 5 replaced by profiles. */
@Injectable({ providedIn: 'root' })
export class OloIDPService implements GorvelSSOProvider {
  private readonly ask = accountRequest();
  private readonly api = inject(ApiHelper);
  private readonly state = inject(AppStateSelectors).now;

  getProvider(): SsoProviderType {
    return SsoProviderType.OLO;
  }

  async login(credentials: object, challenge?: string | null): Promise<User> {
    if (!(credentials instanceof Login)) return refuse('login must be instanceof Login');
    const answer = await this.ask<{ user: object }>('post', '/users/authenticate', {
      query: optionalPair('challenge_response', challenge),
      body: credentials,
    });
    return new User(answer.user);
  }

  async createUser(request: object): Promise<User> {
    if (!(request instanceof SignUp)) return refuse('create must be instanceof SignUp');
    return new User(await this.ask<object>('post', '/users/create', { body: request }));
  }

  async verifyUser(): Promise<undefined> {
    return undefined;
  }

  async updateUser(profile: ProfileChange, user: TokenHolder): Promise<User> {
    const { firstname, lastname, emailaddress, contactnumber } = profile;
    const body = { firstname, lastname, emailaddress, ...(contactnumber ? { contactnumber } : {}) };
    return new User(await this.ask<object>('put', userPath(user), { body }));
  }

  /** Returns the stored member, without a new token. */
  async refreshAuthentication(): Promise<User> {
    return new User(this.state().authentication ?? {});
  }

  async getUser(user: TokenHolder): Promise<User> {
    return new User(await this.ask<object>('get', userPath(user)));
  }

  updatePassword(change: object, user: TokenHolder): Promise<User> {
    return this.ask('post', userPath(user, '/password'), { body: change });
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.ask('post', '/users/forgotpassword', { body: { emailaddress: email } });
  }

  getOrCreateFromSocial(social: SocialLoginRequest): Promise<User> {
    return this.api.authenticateWithSocial(social);
  }

  connectWithFacebook(social: SocialLoginRequest): Promise<User> {
    return this.getOrCreateFromSocial(social);
  }

  connectWithApple(): Promise<User> {
    return refuse('connectWithApple Not Supported for OLO IDP');
  }

  connectWithGoogle(social: SocialLoginRequest): Promise<User> {
    return this.getOrCreateFromSocial(social);
  }

  authWithAccessCode(): Promise<User> {
    return refuse('authWithAccessCode Not Supported for OLO IDP');
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof User;
  }

  logout(user: User): Promise<unknown> {
    return this.api.logout(user);
  }

  async syncProfileToOlo(): Promise<User> {
    return this.state().authentication as User;
  }

  async deleteUser(): Promise<unknown> {
    const user = this.state().authentication;
    return user ? this.ask('delete', userPath(user, '/account')) : Promise.reject('No auth token found!');
  }

  async confirmForgotPassword(): Promise<void> {
    // Not needed, because the platform sends a link.
  }

  async resendConfirmationCode(): Promise<void> {
    // These accounts need no confirmation code.
  }

  async contactOptions(user: TokenHolder): Promise<ContactOptions> {
    return new ContactOptions(await this.ask<object>('get', userPath(user, '/contactoptions')));
  }

  updateContactOptions(user: TokenHolder, options: object): Promise<unknown> {
    return this.ask('put', userPath(user, '/contactoptions'), { body: options });
  }

  async contactDetails(user: TokenHolder): Promise<ContactDetails> {
    return new ContactDetails(await this.ask<object>('get', userPath(user, '/contactdetails')));
  }

  async updateContactDetails(user: TokenHolder, details: ContactDetails): Promise<ContactDetails> {
    return new ContactDetails(await this.ask<object>('put', userPath(user, '/contactdetails'), { body: details }));
  }
}

function userPath({ authtoken }: TokenHolder, rest = ''): string {
  return path`/users/${authtoken}` + rest;
}
