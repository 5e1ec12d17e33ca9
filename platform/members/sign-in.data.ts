import type { IdentityError } from '../ground/errors';

const CAPTCHA = 'ERROR_REQUIRED_HCAPTCHA_CHALLENGE_RESPONSE_NOT_PROVIDED';

/** Errors for certain e-mail addresses at sign-in, and below at sign-up. */
export const LOGIN_TROUBLE: Record<string, IdentityError> = {
  'captcha@example.com': { error: { message: CAPTCHA } },
  'locked@example.com': { errors: { base: ['Locked for 5 minutes'] } },
};
export const SIGN_UP_TROUBLE: Record<string, IdentityError> = {
  'captcha@example.com': { message: CAPTCHA },
  'rejected@example.com': { error: 'Error: Account rejected.' },
};

/** A sign-in with this address gets an HTML page instead of JSON, as from a gateway. */
export const RATE_LIMITED_EMAIL = 'ratelimit@example.com';
export const TAKEN_PHONE = '9375550199';
export const REFUSED_LAST_NAME = 'Refused';
export const WEAK_PASSWORD = 'Weak1234!';
export const CODE_OF_TOO_MANY_TRIES = '999999';
