import { levelsOf, textsOf } from './failure-texts';
import { orderingFailure } from './ordering-failure';

/** The platform's codes for a refused sign-in. */
export enum LoginError {
  CAPTCHA_REQUIRED = 'ERROR_REQUIRED_HCAPTCHA_CHALLENGE_RESPONSE_NOT_PROVIDED',
  INCORRECT_CREDENTIALS = 'ERROR_INCORRECT_USERNAME_OR_PASSWORD',
  USER_IS_NOT_CONFIRMED = 'ERROR_USER_IS_NOT_CONFIRMED',
}

/** Other problems with an account. The platform describes most of them in sentences. */
export enum AccountError {
  EMAIL_EXISTS = 'ERROR_AN_ACCOUNT_WITH_THE_GIVEN_EMAIL_ALREADY_EXISTS',
  PHONE_NUMBER_EXISTS = 'PHONE_NUMBER_EXISTS',
  KOUNT_REJECTION = 'KOUNT_REJECTION',
  INVALID_CODE = 'INVALID_CODE',
  ALREADY_CONFIRMED = 'ALREADY_CONFIRMED',
  TOO_MANY_TRIES = 'TOO_MANY_TRIES',
  SAME_PASSWORD = 'SAME_PASSWORD',
  /** No response, or only a gateway's. The result of the request is unknown. */
  NO_ANSWER = 'NO_ANSWER',
}

const WORDS: [RegExp, LoginError | AccountError][] = [
  [/HCAPTCHA_CHALLENGE_RESPONSE_NOT_PROVIDED/, LoginError.CAPTCHA_REQUIRED],
  [/INCORRECT[ _]USERNAME[ _]OR[ _]PASSWORD/i, LoginError.INCORRECT_CREDENTIALS],
  [/USER_IS_NOT_CONFIRMED/, LoginError.USER_IS_NOT_CONFIRMED],
  [/GIVEN[ _]EMAIL[ _]ALREADY[ _]EXISTS/i, AccountError.EMAIL_EXISTS],
  [/already exists with phone number|^PHONE_NUMBER_EXISTS$/i, AccountError.PHONE_NUMBER_EXISTS],
  [/account rejected|^KOUNT_REJECTION$/i, AccountError.KOUNT_REJECTION],
  [/invalid verification code|CONFIRM_FORGOT_PASSWORD_FAILED/i, AccountError.INVALID_CODE],
  [/cannot be confirmed|already confirmed/i, AccountError.ALREADY_CONFIRMED],
  [/attempt limit exceeded/i, AccountError.TOO_MANY_TRIES],
  [/cannot be same/i, AccountError.SAME_PASSWORD],
  [/html|\b1015\b/i, AccountError.NO_ANSWER],
];

/** Statuses without a response, or with a response of a gateway only. */
const NO_ANSWER_STATUSES = [0, 502, 503, 504];

/** An account whose confirmation code wasn't entered yet. */
export interface UnconfirmedAccount {
  sub: string;
  email: string;
  deliveryMedium?: string;
  codeDestination?: string;
}

interface IdentityFailure {
  /** Missing if the app doesn't handle this refusal specially. */
  code?: LoginError | AccountError;
  /** For guests, never empty. Plain text: never show it as markup. */
  text: string;
  /** Errors of single fields: `{ password: 'is too easy to guess' }`. */
  fields: Record<string, string>;
  unconfirmed?: UnconfirmedAccount;
}

type Context = Partial<UnconfirmedAccount> & { user?: UnconfirmedAccount };
type Body = { context?: Context | null; errors?: Record<string, unknown> | null };

/** Reads the failure of a request about an account, from the failed request or its body. */
export function identityFailure(failure: unknown): IdentityFailure {
  const bodies = levelsOf(failure) as Body[];
  const fields = fieldsOf(bodies.find(({ errors }) => errors)?.errors);
  const said = [...textsOf(failure), ...Object.values(fields)].map(String);
  const isLost = NO_ANSWER_STATUSES.includes((failure as { status?: number } | null | undefined)?.status ?? NaN);
  const context = bodies.find((body) => body.context)?.context;
  const account = context?.user ?? context;
  return {
    code: isLost ? AccountError.NO_ANSWER : WORDS.find(([words]) => said.some((text) => words.test(text)))?.[1],
    text: orderingFailure(failure).message,
    fields,
    ...(account?.sub && { unconfirmed: account as UnconfirmedAccount }),
  };
}

/** Some fields are in a nested `user` record. Each can have several errors. */
function fieldsOf(errors: Record<string, unknown> | null | undefined): Record<string, string> {
  if (!errors || Array.isArray(errors)) return {};
  const { user, ...own } = errors;
  const all = Object.entries({ ...own, ...(user as object) }).filter(([name]) => name !== 'base');
  return Object.fromEntries(all.map(([name, faults]) => [name, [faults].flat().join('. ')]));
}
