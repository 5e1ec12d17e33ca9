import { TOKEN_REFUSED } from '../api/bearer-token';
import { ContactDetails } from '../models/contact.model';
import {
  Login,
  PendingAccountConfirmation,
  PendingProfileVerification,
  SocialLoginRequest,
} from '../models/credential.model';
import { Order } from '../models/order.model';
import { User } from '../models/user.model';
import { LoyaltyProfile } from '../providers/loyalty-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { AppStateActionType as Type } from '../state/app-state';
import { ActionName, Dispatched, PayloadOf } from '../state/dispatcher';
import { AccountCreatedEvent, AccountUpdatedEvent, GenericTrackingEvent } from '../state/event.models';
import { AppStateUserBase, LoyaltySource, UserAction } from './app-state-user.base';
import { ContactChoice, ContactInProfile, MemberContact } from './member-contact';
import { profileChanges, withoutCredentials } from './profile-changes';
import { providerCredentials } from './provider-credentials';

type Pending = PendingAccountConfirmation | PendingProfileVerification;

/** The part of `AppStateActions` for creating and changing accounts, and for the member's contact options. */
export abstract class AppStateAccountBase extends AppStateUserBase {
  private readonly contactInProfile = new ContactInProfile((profile) => this.updateUser(profile));

  private get contact(): MemberContact {
    return CoreEnvironment.supportsAPIv5 ? this.contactInProfile : this.oloIDPService;
  }

  /** Creates an account and signs the member in, unless they must enter a confirmation code first. */
  createUser(request: object, challenge?: string | null): Promise<UserAction | Pending | undefined> {
    const create = (): Promise<User | Pending> => this.gorvelSSOProvider.createUser(request, challenge);
    return this.assigning(create, async (answer, facade) => {
      if (answer instanceof PendingProfileVerification || answer instanceof PendingAccountConfirmation) return answer;
      const action = await facade.authSuccess(answer);
      const profile = CoreEnvironment.supportsAPIv5 ? withoutCredentials(answer) : null;
      this.eventStateActions.accountCreated(new AccountCreatedEvent({ type: 'email', success: true, profile }));
      this.reportCampaign();
      return action;
    });
  }

  /** Creates an account with the guest's data from an order. */
  createUserFromOrder(order: Order, password: string, optIn = false): Promise<UserAction | undefined> {
    return this.storeFailureOf(async () => {
      const user = await this.oloOrderingService.createUserFromOrder(order, password, optIn);
      const action = user.authToken ? await this.authSuccessV5(user) : this.dispatch(Type.AUTHENTICATE, user);
      this.eventStateActions.accountCreated(new AccountCreatedEvent({ type: 'from_order', success: true }));
      return action;
    });
  }

  async updateUser(profile: object): Promise<void> {
    await this.session.ifSameSession(
      async () => {
        const answer = await this.gorvelSSOProvider.updateUser(profile, this.state.authentication);
        try {
          return await this.syncOrderingUser(answer, () => this.loadLoyaltyProfile(this.loyaltyMember(answer)));
        } catch (failure) {
          this.handleActionError(failure);
          throw failure;
        }
      },
      (user) => this.storeUpdatedUser(user),
    );
  }

  getContactOptions(): Promise<void> {
    const read = this.readContact(Type.USER_CONTACT_OPTIONS, (user) => this.contact.contactOptions(user));
    return read.then(() => undefined);
  }

  async updateContactOptions(options: ContactChoice): Promise<void> {
    try {
      await this.contact.updateContactOptions(this.requireUser(), options);
      this.eventStateActions.accountUpdated(new AccountUpdatedEvent({ type: 'profile', success: true }));
    } catch (failure) {
      this.eventStateActions.accountUpdated(new AccountUpdatedEvent({ type: 'profile', success: false }));
      this.fail(failure);
    }
  }

  getContactDetails(): Promise<Dispatched<ContactDetails>> {
    return this.readContact(Type.USER_CONTACT_DETAILS, (user) => this.contact.contactDetails(user));
  }

  async updateContactDetails(details: ContactDetails): Promise<void> {
    await this.loadOwn(Type.USER_CONTACT_DETAILS, async () =>
      this.contact.updateContactDetails(this.requireUser(), details),
    );
  }

  verifyUser(verification: object): Promise<User | undefined> {
    return this.gorvelSSOProvider.verifyUser(verification);
  }

  updatePassword(change: { currentpassword: string; newpassword: string }): Promise<User> {
    const { authentication } = this.state;
    return this.session.whileSignedIn(() => this.gorvelSSOProvider.updatePassword(change, authentication));
  }

  /** Whether the platform has ended the session, as it does after a new password. `false` if that is unknown. */
  async hasSessionEnded(): Promise<boolean> {
    try {
      await this.gorvelSSOProvider.refreshAuthentication(true);
      return false;
    } catch (failure) {
      return TOKEN_REFUSED.includes(this.getStatusCode(failure) ?? 0);
    }
  }

  /**
   * Starts a new session with a changed password, and returns whether that has worked. Never rejects. Reports no
   * sign-in, because the member was already signed in.
   */
  async signInAgain(password: string): Promise<boolean> {
    try {
      const { emailaddress, email } = this.requireUser();
      const credentials = providerCredentials(new Login({ login: emailaddress ?? email, password }));
      const signIn = () => this.gorvelSSOProvider.login(credentials);
      return !!(await this.session.ifSameSession(signIn, (user) => this.authSuccess(user)));
    } catch {
      return false;
    }
  }

  forgotPassword(email: string): Promise<unknown> {
    return this.storeFailureOf(() => this.gorvelSSOProvider.forgotPassword(email));
  }

  confirmForgotPassword(confirmation: object): Promise<unknown> {
    return this.storeFailureOf(() => this.gorvelSSOProvider.confirmForgotPassword(confirmation));
  }

  resendConfirmationCode(email: string): Promise<unknown> {
    return this.storeFailureOf(() => this.gorvelSSOProvider.resendConfirmationCode(email));
  }

  /**
   * Returns the changed member in the app's format. If the ordering platform doesn't know the provider, first
   * synchronises the profile with the platform.
   */
  protected async syncOrderingUser(
    answer: User,
    loyaltyProfile: () => Promise<LoyaltyProfile | null | undefined>,
  ): Promise<User> {
    const provider = this.gorvelSSOProvider.getProvider();
    if (provider === SsoProviderType.OLO || provider === SsoProviderType.GORVEL) return answer;
    const request = new SocialLoginRequest({
      provider: CoreEnvironment.oauthProvider,
      providertoken: this.state.authenticationOauth?.access_token,
      contactnumber: answer.phone,
    });
    const synced = await this.gorvelSSOProvider.syncProfileToOlo(request);
    const user = await this.oloIDPService.getUser(synced as User);
    user.idpProfile = answer.idpProfile ?? answer;
    user.loyaltyProfile = await loyaltyProfile();
    return user;
  }

  protected storeUpdatedUser(user: User): void {
    const { authentication } = this.state;
    const profile = CoreEnvironment.supportsAPIv5 && authentication ? profileChanges(authentication, user) : null;
    this.eventStateActions.accountUpdated(new AccountUpdatedEvent({ type: 'profile', success: true, profile }));
    // The stored copy of the profile is outdated.
    if (profile && authentication?.idpProfile) user.idpProfile ??= withoutCredentials(user);
    this.dispatch(Type.AUTHENTICATE, this.addKnownParts(user));
  }

  /** Returns the loyalty program's record in a profile; `null` if the program must look up the member. */
  protected loyaltyMember(profile: object): object | null {
    if (this.gorvelLoyaltyProvider.checkProfileInstance(profile)) return profile;
    return (profile as LoyaltySource).loyalty?.user ?? null;
  }

  protected requireUser(): User {
    const { authentication } = this.state;
    if (!authentication) throw new Error('Please sign in first.');
    return authentication;
  }

  private readContact<Name extends ActionName, T extends PayloadOf<Name>>(
    type: Name,
    read: (user: User) => Promise<T>,
  ): Promise<Dispatched<T>> {
    return this.loadOwn(type, async () => {
      try {
        return await read(this.requireUser());
      } catch (failure) {
        this.inBackground('sign out', (facade) => facade.signOutIfRefused(failure));
        throw failure;
      }
    });
  }

  /** Reports the campaign in session storage, if there is one. */
  private reportCampaign(): void {
    const stored = sessionStorage.getItem('campaignAnalyticsData');
    if (!stored) return;
    this.inBackground('report the campaign', () => {
      const campaign = { event_name: 'deeplink_sign_up', params: JSON.parse(stored) };
      this.eventStateActions.genericEvent(new GenericTrackingEvent(campaign));
    });
  }
}
