/*
 * Replaces the console methods and checks what reaches them: first which levels are printed, then
 * what is left of failures, texts and other values. The levels are a shared setting and not part
 * of a logger, so each test sets them before it prints.
 */
import { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from './logger.service';

test('prints only the levels in the setting, and passes objects on', () => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const logger = new Logger('Basket');

  // Without a setting nothing is printed, not even a fatal message. The check for exactly one call
  // below covers this too.
  CoreEnvironment.loggerLevels = undefined;
  logger.fatal('too early');
  CoreEnvironment.loggerLevels = ['error', 'fatal'];
  logger.log('quiet');
  logger.error('Broken', { num: 1 });
  expect(log).not.toHaveBeenCalled();
  // The text has three `%c` marks, which use up the three colours. The object after them is passed
  // on as it is.
  expect(error).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(/^%c ERROR %c \[Basket\] - \w{3} \w{3} \d\d \d{4} \d\d:\d\d:\d\d GMT.* \n %cBroken$/),
    'color:lightred;',
    'color:darkcyan;',
    'color:lightred;',
    { num: 1 },
  );

  CoreEnvironment.loggerLevels = ['all'];
  logger.debug('now');
  // `debug` writes to `console.log`, so this spy sees it.
  expect(log).toHaveBeenCalledOnce();
});

describe('a printed failure', () => {
  // Has a secret in the path and an e-mail address in the query. Only the path may remain, with
  // the secret replaced by `***`.
  const url = 'https://api.example/api/olo/users/s3cret/faves?email=ann@example.org';

  function printed(...values: unknown[]) {
    CoreEnvironment.loggerLevels = ['error'];
    const error = vi.spyOn(console, 'error').mockReturnValue();
    new Logger().error(...(values as [unknown]));
    // Skips the three colours, so `rest` holds just the logged values.
    const [text, , , , ...rest] = error.mock.lastCall!;
    // The part after the last `%c` is the message without level, name and time.
    return [text.split('%c').at(-1), ...rest];
  }

  test('of a request has no full URLs, tokens or header values', () => {
    const headers = new HttpHeaders({ 'set-cookie': 's3cret' });
    const body = { num: 860, message: `No bag at ${url}`, auth: { refreshToken: 's3cret' } };
    const failure = new HttpErrorResponse({ status: 403, url, headers, error: body });
    const [text, record] = printed('The bag could not be read', failure);
    expect(text).toBe('The bag could not be read');
    // The code 860 comes from `num` in the body, and of the headers only the names are left.
    expect(record).toMatchObject({
      error: { message: 'No bag at /api/olo/users/***/faves', statusCode: 403, code: 860 },
      headers: ['set-cookie'],
    });
    // Searches the whole record, so a secret in a property not listed above is found as well.
    expect(JSON.stringify(record)).not.toMatch(/s3cret|ann@/);
  });

  test.each([
    ['a request without a readable response', new HttpErrorResponse({ status: 500, url })],
    ['an error', new Error(`No answer from ${url}`)],
    ['a text', `No answer from ${url}`],
  ])('has no full URL: %s', (_, failure) => {
    const told = JSON.stringify(printed(`Failed: ${url}`, failure));
    expect(told).toContain('/api/olo/users/***/faves');
    expect(told).not.toMatch(/s3cret|ann@/);
  });

  test('other values are printed unchanged, and the logger never throws', () => {
    // Has `status`, `error` and `message` like a failure, but must come back unchanged.
    const order = { status: 'Scheduled', error: null, message: url };
    expect(printed('Odd', order, 7, null)).toEqual(['Odd', order, 7, null]);
    const endless: Record<string, unknown> = { status: 500, message: 'Endless' };
    // Contains itself, so code that follows `error` without a limit would never end.
    endless['error'] = endless;
    expect(printed('Odd', endless)).toHaveLength(2);
  });
});
