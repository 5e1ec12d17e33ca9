import { User } from '../models/user.model';
import { omit } from '../util/omit';
import { isCredential } from '../util/secrets';

/** Returns the member's own fields. Leaves out tokens, because analytics may get the result. */
export function withoutCredentials(user: User): Partial<User> {
  const tokens = Object.keys(user).filter(isCredential) as (keyof User)[];
  return omit(user, [...tokens, 'idpProfile', 'loyaltyProfile']);
}

/** Returns the known fields that an update has changed, with their new values. */
export function profileChanges(before: User, after: User): Partial<User> {
  const old = before as unknown as Record<string, unknown>;
  const isChanged = ([field, value]: [string, unknown]) =>
    field in old && JSON.stringify(old[field]) !== JSON.stringify(value);
  return Object.fromEntries(Object.entries(withoutCredentials(after)).filter(isChanged));
}
