import { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { orderingFailure } from './ordering-failure';

const JSON_TYPE = 'application/json; charset=utf-8';
const inner = { num: 206, message: 'The requested time has passed.' };
const other = { num: 1, message: 'Outer' };
const unknown = { num: null, message: 'Something went wrong' };
const lost = { num: null, message: 'Check your connection, then try again.' };

test.each([
  ['a failed request', new HttpErrorResponse({ status: 400, error: { ...other, error: inner } }), inner],
  ['a body with both places', { ...other, error: inner }, inner],
  ['a body with the top alone', inner, inner],
  ['a number and a text in different places', { num: 206, error: { message: inner.message } }, inner],
  ['an identity failure', { error: 'ERROR_CODE', message: 'Wrong password' }, { num: null, message: 'Wrong password' }],
  ['a sentence as the error', { error: 'Wrong password.' }, { num: null, message: 'Wrong password.' }],
  ['a code alone', { error: 'ERROR_CODE' }, unknown],
  ['a used receipt', { errors: { base: ['Already used.'] } }, { num: null, message: 'Already used.' }],
  ['a refusal', { errors: { unauthorized: ['Sign in again'] } }, { num: null, message: 'Sign in again' }],
  ['a list of errors', { errors: [{ message: 'Too late.' }] }, { num: null, message: 'Too late.' }],
  [
    'a list in the place of one error',
    { error: [{ detail: 'x', message: 'Too late.' }] },
    { num: null, message: 'Too late.' },
  ],
  ['refused lines', [inner, other], inner],
  ['a text', 'Timeout', { num: null, message: 'Timeout' }],
  ['no network', new HttpErrorResponse({ status: 0, url: 'http://a/b', error: new ProgressEvent('error') }), lost],
  ['a page in place of a record', new HttpErrorResponse({ status: 502, error: '<html>Bad gateway</html>' }), unknown],
  ['a gateway', new HttpErrorResponse({ status: 429, error: 'local_rate_limited' }), unknown],
  [
    'a text of the platform',
    new HttpErrorResponse({ status: 400, error: 'Taken.', headers: new HttpHeaders({ 'content-type': JSON_TYPE }) }),
    { num: null, message: 'Taken.' },
  ],
  ['markup', '<html>Bad gateway</html>', unknown],
  ['nothing', undefined, unknown],
])('reads %s', (_name, failure, expected) => {
  expect(orderingFailure(failure)).toEqual(expected);
});

test('a guest never reads the text of a programming error, and the log gets the error once', () => {
  CoreEnvironment.loggerLevels = ['error'];
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const failure = new TypeError("Cannot read properties of null (reading 'key')");
  expect(orderingFailure(failure)).toEqual(unknown);
  expect(orderingFailure(failure, 'No menu.').message).toBe('No menu.');
  expect(orderingFailure({ error: failure })).toEqual(unknown);
  expect(log).toHaveBeenCalledOnce();
  expect(log.mock.lastCall!.at(-1)).toMatchObject({ error: { message: failure.message } });
});
