import { InjectionToken } from '@angular/core';
import { PendingAccountConfirmation, PendingProfileVerification } from '../models/credential.model';
import { User } from '../models/user.model';
import { SsoProviderType } from '../settings/provider-kinds';

/** The first step of a federated sign-in answers only where to go on; every other answer is a signed-in profile. */
export type SignInAnswer = Partial<User> & { redirectUri?: string };

/**
 * Where members come from. Requests fail with the HTTP error as it came. Each provider takes the credentials and records
 * of its own kind, hence the wide arguments.
 */
export interface GorvelSSOProvider {
  getProvider(): SsoProviderType;
  login(credentials: object, challenge?: string | null): Promise<User>;
  /** Answers a pending verification when a code must be entered first. */
  createUser(
    request: object,
    challenge?: string | null,
  ): Promise<User | PendingProfileVerification | PendingAccountConfirmation>;
  /** Only some providers have a second step. */
  verifyUser(verification: object): Promise<User | undefined>;
  updateUser(profile: object, user?: object | null): Promise<User>;
  /** Renews the token when it is due, or in any case with `force`, for a token that the platform has refused. */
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
  syncProfileToOlo(profile: object): Promise<User | void>;
  deleteUser(): Promise<unknown>;
  confirmForgotPassword(confirmation: object): Promise<unknown>;
  resendConfirmationCode(email: string): Promise<unknown>;
}

export const GorvelSSOProvider = new InjectionToken<GorvelSSOProvider>('GorvelSSOProvider');
