/*
 * Guards sign-in and edits a member's own details. Passwords and codes run through one counter
 * stored on the member, so a right code also clears wrong passwords, and a lock caused by one
 * blocks the other. Failures leave by throwing a Refusal, so a function that returns has
 * succeeded. The setters refuse before their first write, and a refused change leaves the member
 * as it was.
 */
import { clock, MINUTE } from '../ground/clock';
import { Refusal, type IdentityError } from '../ground/errors';
import type { Member } from '../ground/state';
import { CODE } from './members.data';
import { CODE_OF_TOO_MANY_TRIES, REFUSED_LAST_NAME, WEAK_PASSWORD } from './sign-in.data';

const TRIES = 5;
const TOO_MANY_TRIES = 'Attempt limit exceeded, please try after some time.';

/** Counts wrong passwords and codes. After five in a row, refuses all attempts for a minute. */
function check(member: Member, isRight: boolean, otherwise: IdentityError) {
  const now = clock.now().getTime();
  // Comes before the result is looked at, so even the right password is refused during the lock,
  // and such tries are not counted.
  if (member.lockedUntil > now) throw Refusal.identity({ error: TOO_MANY_TRIES });
  member.wrongTries = isRight ? 0 : member.wrongTries + 1;
  if (isRight) return;
  if (member.wrongTries >= TRIES) {
    member.lockedUntil = now + MINUTE;
    // The count restarts, so five more tries are possible after the lock. The fifth wrong try
    // itself still gets the ordinary refusal below.
    member.wrongTries = 0;
  }
  throw Refusal.identity(otherwise);
}

export const WRONG_LOGIN: IdentityError = { error: 'ERROR_INCORRECT_USERNAME_OR_PASSWORD' };

export const checkPassword = (member: Member, password: unknown, otherwise = WRONG_LOGIN) =>
  check(member, member.password === password, otherwise);

export function checkCode(member: Member | undefined, code: unknown): asserts member is Member {
  const invalid = { error: 'Invalid verification code provided, please try again.' };
  if (code === CODE_OF_TOO_MANY_TRIES) throw Refusal.identity({ error: TOO_MANY_TRIES });
  // An unknown member gets the same answer as a wrong code.
  if (!member) throw Refusal.identity(invalid);
  check(member, code === CODE, invalid);
}

export function setPassword(member: Member, password: unknown) {
  const problems: Record<string, IdentityError> = {
    [member.password]: { errors: { user: { password: 'cannot be same as the current one' } } },
    [WEAK_PASSWORD]: { errors: { password: ['is too easy to guess', 'was found in a list of known passwords'] } },
    '': { errors: { password: ['is missing'] } },
  };
  const wanted = String(password ?? '');
  // Only own keys count, so a password such as "toString" is not mistaken for a problem.
  if (Object.hasOwn(problems, wanted)) throw Refusal.identity(problems[wanted]);
  member.password = wanted;
}

const CHANGEABLE = [
  'firstName',
  'lastName',
  'phone',
  'zipCode',
  'birthday',
  'anniversary',
  'emailOptIn',
  'smsOptIn',
  'marketingSms',
  'pushOptIn',
  'favouriteLocationIds',
];

/** Missing fields stay unchanged. */
export function changeProfile({ profile }: Member, changes: Record<string, unknown>) {
  if (changes['lastName'] === REFUSED_LAST_NAME) throw Refusal.identity('This name cannot be used.');
  // Null counts as a change and clears the field; only undefined leaves it.
  for (const field of CHANGEABLE.filter((name) => changes[name] !== undefined)) profile[field] = changes[field];
  profile['phone'] = tenDigits(profile['phone']);
  profile['birthday'] = monthFirst(profile['birthday']);
  if (changes['termsAndConditions'] === true) profile['termsAcceptDate'] = clock.now().toISOString();
}

/**
 * "+1 (937) 555-0100" becomes "9375550100". Shorter numbers are kept, and input without digits
 * gives null.
 */
export const tenDigits = (phone: unknown) =>
  String(phone ?? '')
    .replace(/\D/g, '')
    .slice(-10) || null;

/** "1904-05-17" becomes "05/17/1904". */
const monthFirst = (date: unknown) =>
  typeof date === 'string' ? date.replace(/^(\d{4})-(\d\d)-(\d\d).*/, '$2/$3/$1') : date;
