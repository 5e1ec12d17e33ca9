import { ApiHelper } from '../api/api-helper.service';
import { optionalPair } from '../api/platform-client.service';
import { PunchhLogin, SocialLoginRequest } from '../models/credential.model';
import { LoyaltyContactProfile } from '../models/loyalty-contact-profile.model';
import { PunchhAuthResult } from '../models/punchh-auth.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import type { AccountRequest } from './account-request';
import { NewPassword } from './cognito-session';

/** Signs in with a password, or with the code of the program's sign-in page. */
export async function signInToPunchh(
  ask: AccountRequest,
  { code, email, password }: PunchhLogin,
  challenge?: string | null,
): Promise<PunchhAuthResult> {
  const callback = code ? optionalPair('redirect_uri', CoreEnvironment.punchhRedirectUri) : [];
  const query = [...callback, ...optionalPair('code', code), ...optionalPair('challenge_response', challenge)];
  const request = { query, body: { user: { email, password } } };
  return new PunchhAuthResult(await ask<object>('post', '/punchhv2/login', request));
}

/** Signs a loyalty member in to the ordering platform, using the loyalty program's token. */
export async function signInToPlatform(api: ApiHelper, { oauth, user }: PunchhAuthResult): Promise<User> {
  const { access_token, refresh_token } = { access_token: null, refresh_token: null, ...oauth };
  const request = { provider: CoreEnvironment.oauthProvider, providertoken: access_token };
  const member = await api.authenticateWithSocial(
    new SocialLoginRequest({ ...request, contactnumber: user?.phone ?? null }),
  );
  return Object.assign(member, { access_token, refresh_token });
}

/** The member's profile with the program's field names. Some fields are left out if they are empty. */
export function punchhUpdate(profile: LoyaltyContactProfile): Record<string, unknown> {
  const { birthday, favourite_location_ids, anniversary, profile_field_answers } = profile;
  return {
    first_name: profile.firstname,
    last_name: profile.lastname,
    email: profile.emailaddress,
    phone: profile.contactnumber,
    marketing_email_subscription: profile.marketing_email_subscription,
    marketing_pn_subscription: profile.marketing_pn_subscription,
    terms_and_conditions: profile.accepted_terms,
    apn_token: profile.apn_token,
    gcm_token: profile.gcm_token,
    ...filled({ birthday, favourite_location_ids, anniversary, profile_field_answers }),
  };
}

export function punchhPassword({ currentpassword, newpassword }: NewPassword): Record<string, string> {
  return { current_password: currentpassword, password: newpassword, password_confirmation: newpassword };
}

export function filled(fields: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value));
}
