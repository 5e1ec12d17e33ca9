import { Observable } from 'rxjs';
import { CognitoUser } from '../models/credential.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppState } from './app-state';
import { AppStateSelectors } from './app-state-selectors.service';

/** A member's data, independent of the platform's version. */
export interface Member {
  zipCode?: string | null;
  phone?: string | null;
  termsAcceptDate?: string | null;
}

type OlderMember = CognitoUser & { terms_accept_date?: string };

/** Emits the signed-in member's record, also after each change; `null` or `undefined` for a guest. */
export function memberRecord(selectors: AppStateSelectors): Observable<User | CognitoUser | null | undefined> {
  return CoreEnvironment.supportsAPIv5 ? selectors.authentication : selectors.cognitoUser;
}

/** Returns a record in one format, because older platforms use other field names. */
export function asMember(record: User | CognitoUser | null | undefined): Member | null {
  if (!record) return null;
  if (CoreEnvironment.supportsAPIv5) return record as User;
  const { zipcode: zipCode, phone_number: phone, terms_accept_date: termsAcceptDate } = record as OlderMember;
  return { zipCode, phone, termsAcceptDate };
}

/** Returns a value that identifies a member; `null` for a guest. */
export function memberKey(user?: Partial<User> | null): string | null {
  return user?.userguid ?? user?.emailaddress ?? user?.email ?? null;
}

/** Returns the member and their token. Each renewal of the token starts another session. */
export function sessionOf({ authentication, authenticationOauth }: Partial<AppState>) {
  return { member: memberKey(authentication), token: authenticationOauth?.token ?? null };
}

export type Session = ReturnType<typeof sessionOf>;

export function isSameSession(one: Session, other: Session): boolean {
  return one.member === other.member && one.token === other.token;
}
