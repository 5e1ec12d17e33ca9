import { InjectionToken } from '@angular/core';
import { PendingAccountConfirmation, PendingProfileVerification } from '../models/credential.model';
import { User } from '../models/user.model';
import { SsoProviderType } from '../settings/provider-kinds';

/** The response to a sign-in: the profile, or a `redirectUri` after the first step of a federated sign-in. */
export type SignInAnswer = Partial<User> & { redirectUri?: string };

/**
 * An identity provider. HTTP errors are passed on unchanged. Arguments have wide types, because each provider takes its
 * own credentials and records.
 */
export interface GorvelSSOProvider {
  getProvider(): SsoProviderType;
  login(credentials: object, challenge?: string | null): Promise<User>;
  /** Returns a pending verification if the member must enter a confirmation code first. */
  createUser(
    request: object,
    challenge?: string | null,
  ): Promise<User | PendingProfileVerification | PendingAccountConfirmation>;
  /** `undefined` if the sign-up has no second step. */
  verifyUser(verification: object): Promise<User | undefined>;
  updateUser(profile: object, user?: object | null): Promise<User>;
  /** Renews the token if it is due. `force` is for a token that the platform has refused. */
  refreshAuthentication(force?: boolean): Promise<User>;
  getUser(user?: object | null, force?: boolean): Promise<User>;
  updatePassword(change: { currentpassword: string; newpassword: string }, user?: object | null): Promise<User>;
  forgotPassword(email: string): Promise<unknown>;
  getOrCreateFromSocial(social: object, phone?: string | null): Promise<SignInAnswer>;
  connectWithFacebook(social: object): Promise<SignInAnswer>;
  connectWithApple(social: object): Promise<SignInAnswer>;
  connectWithGoogle(social: object): Promise<SignInAnswer>;
  authWithAccessCode(code: string, redirectUri: string): Promise<User>;
  checkProfileInstance(profile: unknown): boolean;
  logout(user?: object | null): Promise<unknown>;
  /** Renews the token of a member who has signed out, if it is due. Only `user` still has this token, not the state. */
  renewToken?(user: User): Promise<void>;
  syncProfileToOlo(profile: object): Promise<User | void>;
  deleteUser(): Promise<unknown>;
  confirmForgotPassword(confirmation: object): Promise<unknown>;
  resendConfirmationCode(email: string): Promise<unknown>;
}

export const GorvelSSOProvider = new InjectionToken<GorvelSSOProvider>('GorvelSSOProvider');
