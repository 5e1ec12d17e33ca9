/*
 * Defines the common shape of an external account and builds it from a Facebook session and
 * profile.
 */
import { FacebookProfile, FacebookSession } from '../../core/native/facebook-login.adapter';

/** An account of another service. */
export interface SocialUser {
  provider: string;
  id: string;
  authToken: string;
  idToken: string;
  email?: string;
  name?: string;
  firstName: string | null;
  lastName: string | null;
  photoUrl: string | null;
  authorizationCode: string;
  response: unknown;
}

export function facebookUser({ token, userId }: FacebookSession, { name, email }: FacebookProfile): SocialUser {
  // 'Ann Marie  Lee' splits into Ann, Marie and Lee, of which the first and last are kept. A
  // single word becomes both names, and a missing name gives null for both.
  const names = name?.trim().split(/\s+/);
  return {
    provider: 'FACEBOOK',
    id: userId,
    authToken: token,
    idToken: userId,
    email,
    name,
    firstName: names?.[0] ?? null,
    lastName: names?.at(-1) ?? null,
    photoUrl: null,
    authorizationCode: '',
    response: null,
  };
}
