import { Observable } from 'rxjs';
import { CognitoUser } from '../models/credential.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppState } from './app-state';
import { AppStateSelectors } from './app-state-selectors.service';

/** What the app asks of a signed-in member, whichever way the platform tells it. */
export interface Member {
  zipCode?: string | null;
  phone?: string | null;
  termsAcceptDate?: string | null;
}

type OlderMember = CognitoUser & { terms_accept_date?: string };

/** The record of whoever is signed in, now and after each change; nothing for a guest. */
export function memberRecord(selectors: AppStateSelectors): Observable<User | CognitoUser | null | undefined> {
  return CoreEnvironment.supportsAPIv5 ? selectors.authentication : selectors.cognitoUser;
}

/** The older sign-in has names of its own. */
export function asMember(record: User | CognitoUser | null | undefined): Member | null {
  if (!record) return null;
  if (CoreEnvironment.supportsAPIv5) return record as User;
  const { zipcode: zipCode, phone_number: phone, terms_accept_date: termsAcceptDate } = record as OlderMember;
  return { zipCode, phone, termsAcceptDate };
}

/** Tells one member from another; nothing for a guest. */
export function memberKey(user?: Partial<User> | null): string | null {
  return user?.userguid ?? user?.emailaddress ?? user?.email ?? null;
}

/** Who is signed in, and by which token: each renewal begins another session. */
export function sessionOf({ authentication, authenticationOauth }: Partial<AppState>) {
  return { member: memberKey(authentication), token: authenticationOauth?.token ?? null };
}

export type Session = ReturnType<typeof sessionOf>;

export function isSameSession(one: Session, other: Session): boolean {
  return one.member === other.member && one.token === other.token;
}
