/*
 * Gives `identityFailure` the shapes in which a refusal can arrive and checks the code, the text
 * for the guest, the errors by field and the unconfirmed account. Each body in the table is read
 * twice, bare and inside a failed request, and both must give the same result.
 */
import { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { AccountError, identityFailure, LoginError } from './identity-failure';

/**
 * Expected where the body has only a code or a gateway's page, neither of which a guest should
 * read.
 */
const general = 'Something went wrong';
const tries = 'Attempt limit exceeded, please try after some time.';
const rejected = 'Error: Account rejected.';
/**
 * Recognised by its words, since a bare body has no status.
 */
const busy = '<html><body>Error 1015: you are being rate limited.</body></html>';

// Each row has a body, its code and its text. `Locked for 5 minutes` matches no entry of `WORDS`,
// so its code is undefined, and `base` never counts as a field.
test.each([
  [{ error: LoginError.INCORRECT_CREDENTIALS }, LoginError.INCORRECT_CREDENTIALS, general],
  [{ error: 'Incorrect username or password.' }, LoginError.INCORRECT_CREDENTIALS, 'Incorrect username or password.'],
  [{ error: { message: LoginError.CAPTCHA_REQUIRED } }, LoginError.CAPTCHA_REQUIRED, general],
  [{ error: tries }, AccountError.TOO_MANY_TRIES, tries],
  [{ errors: { base: ['Locked for 5 minutes'] } }, undefined, 'Locked for 5 minutes'],
  [{ error: rejected }, AccountError.KOUNT_REJECTION, rejected],
  ['This name cannot be used.', undefined, 'This name cannot be used.'],
  [busy, AccountError.NO_ANSWER, general],
])('reads %j from a body and from a failed request', (body, code, text) => {
  expect(identityFailure(body)).toEqual({ code, text, fields: {} });
  const headers = new HttpHeaders({ 'content-type': 'application/json' });
  // Status 400 is not one of the statuses without an answer, so the code still comes from the
  // words in the body.
  const failure = new HttpErrorResponse({ status: 400, error: body, headers });
  expect(identityFailure(failure)).toEqual({ code, text, fields: {} });
});

test('a request without a response has its own code', () => {
  // Status 0 decides the code before any words are compared.
  const lost = new HttpErrorResponse({ status: 0, error: new ProgressEvent('error') });
  expect(identityFailure(lost)).toMatchObject({ code: AccountError.NO_ANSWER, text: expect.stringContaining('Check') });
});

test('returns errors by field name', () => {
  const fields = (errors: object) => identityFailure({ errors }).fields;
  // Several errors of one field become one text, joined by a full stop and a space.
  expect(fields({ password: ['is too easy', 'is well known'] })).toEqual({ password: 'is too easy. is well known' });
  expect(fields({ user: { password: 'cannot be same as the current one' } })).toHaveProperty('password');
  expect(fields({ base: ['This receipt was already used.'] })).toEqual({});
});

test('returns an unconfirmed account, at a sign-in and at a sign-up', () => {
  const account = { sub: 'u-1', email: 'una@example.com' };
  // The account is either the context itself or its `user`, and it counts only with a `sub`.
  expect(identityFailure({ error: LoginError.USER_IS_NOT_CONFIRMED, context: account }).unconfirmed).toEqual(account);
  expect(identityFailure({ context: { user: account } }).unconfirmed).toEqual(account);
});
