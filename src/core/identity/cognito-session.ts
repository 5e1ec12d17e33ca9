import { OAuthToken } from '../models/auth-token.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { User } from '../models/user.model';
import { SignInAnswer } from '../providers/sso-provider';
import { nowAt } from '../util/date';

/** A session of the user pool. Its times are in seconds. */
export interface CognitoSession {
  access_token?: string;
  refresh_token?: string;
  expires_in?: number;
  expires_at?: number;
  created_at?: number;
}

/** A member with their session and the name of the identity system. */
export type CognitoMember = User & { cognito?: CognitoSession; idp_source?: string };

/** Fields of the responses under "/cognito". Each has some of them. */
export interface CognitoAnswer {
  /** To be exchanged for a session. */
  code?: string;
  /** Data of the user pool: a session, the user's attributes, or where a code was sent. */
  cognito?: CognitoSession & { confirmationCodeDestination?: string };
  user?: object;
  loyalty?: object;
  idp_source?: string;
  /** Token of the ordering platform; `providertoken` is that of the user pool. */
  authtoken?: string;
  providertoken?: string;
  pendingMigration?: boolean;
  confirmationCodeDestination?: string;
}

/** The sign-in page of another service. */
export type HostedPage = SignInAnswer & { uri: string };

/** The request that confirms a sign-up, for platforms before version 5. */
export interface CognitoConfirmation {
  redirect_uri?: string;
  deliveryMedium?: string;
  codeDestination?: string;
  code: string;
  sub?: string;
  email?: string;
  password?: string;
}

export interface PasswordReset {
  code: string;
  email: string;
  password: string;
  deliveryMedium?: string | null;
  codeDestination?: string | null;
}

export interface NewPassword {
  currentpassword: string;
  newpassword: string;
}

export function withTimes(session?: CognitoSession): CognitoSession | undefined {
  if (!session?.expires_in) return session;
  return { ...session, created_at: nowAt().unix(), expires_at: nowAt().unix() + session.expires_in };
}

/**
 * Returns the member and token after a renewal. Usually keeps the old refresh token, because the user pool sends it
 * only at the sign-in.
 */
export function renewedMember(known: User | null | undefined, answer: CognitoMember, refreshToken: string) {
  const { cognito } = answer;
  const isWhole = !cognito || cognito.refresh_token;
  const session = {
    refresh_token: refreshToken,
    access_token: cognito?.access_token ?? answer.access_token,
    expires_at: cognito?.expires_at ?? nowAt().unix() + (cognito?.expires_in ?? 0),
  };
  const user = isWhole ? answer : Object.assign(new User({ ...known, ...answer }), { cognito: session });
  const { access_token, refresh_token, expires_at } = (user.cognito ?? user) as CognitoSession;
  const end = expires_at ?? user.expires_at ?? nowAt().unix() + user.expires_in;
  const times = { created_at: nowAt().unix(), expires_at: end };
  return { user, token: new OAuthToken({ access_token, refresh_token, ...times, token: user.authtoken }) };
}

/** The member's profile with the field names of the user pool, which takes booleans as strings. */
export function memberUpdate(profile: LoyaltyContactProfile): Record<string, unknown> {
  const {
    optin,
    emailreceipts,
    marketingsms,
    followups,
    upsell,
    gorvel,
    terms_accept_date: date,
  } = profile as unknown as Record<string, unknown>;
  return {
    first_name: profile.firstname,
    last_name: profile.lastname,
    phone_number: profile.contactnumber,
    birthdate: profile.birthday,
    optin: String(!!optin),
    emailaddress: profile.emailaddress,
    emailreceipts: String(!!emailreceipts),
    marketingsms: String(!!marketingsms),
    followups: String(!!followups),
    upsell: String(!!upsell),
    zipcode: profile.zip,
    ...(date ? { terms_accept_date: date } : {}),
    ...(gorvel ? { gorvel } : {}),
  };
}
