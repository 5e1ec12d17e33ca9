import { User } from '../models/user.model';

/** Analytics hears of profiles, but never of these. */
const SECRETS = [
  'authToken',
  'authtoken',
  'access_token',
  'refresh_token',
  'pushTokens',
  'idpProfile',
  'loyaltyProfile',
];

export function withoutSecrets(user: User): Partial<User> {
  return Object.fromEntries(Object.entries(user).filter(([field]) => !SECRETS.includes(field)));
}

/** The fields of a member whose values an update has changed, with the new values. */
export function profileChanges(before: User, after: User): Partial<User> {
  const old = before as unknown as Record<string, unknown>;
  const isChanged = ([field, value]: [string, unknown]) =>
    field in old && JSON.stringify(old[field]) !== JSON.stringify(value);
  return Object.fromEntries(Object.entries(withoutSecrets(after)).filter(isChanged));
}
