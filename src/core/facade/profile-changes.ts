import { User } from '../models/user.model';
import { omit } from '../util/omit';

/** Analytics hears of profiles, but never of these. */
const SECRETS: (keyof User)[] = [
  'authToken',
  'authtoken',
  'access_token',
  'refresh_token',
  'pushTokens',
  'idpProfile',
  'loyaltyProfile',
];

export function withoutCredentials(user: User): Partial<User> {
  return omit(user, SECRETS);
}

/** The fields of a member whose values an update has changed, with the new values. */
export function profileChanges(before: User, after: User): Partial<User> {
  const old = before as unknown as Record<string, unknown>;
  const isChanged = ([field, value]: [string, unknown]) =>
    field in old && JSON.stringify(old[field]) !== JSON.stringify(value);
  return Object.fromEntries(Object.entries(withoutCredentials(after)).filter(isChanged));
}
