/*
 * Gives the interceptor one failed response per row and checks which security page it opens, if
 * any.
 */
import { HttpErrorResponse, HttpHeaders, HttpRequest } from '@angular/common/http';
import { firstValueFrom, throwError } from 'rxjs';
import { CloudflareChallengeInterceptor } from './cloudflare-challenge.interceptor';

const PAGE = { 'content-type': 'text/html', server: 'cloudflare' };

// The last two rows each miss one condition: status 500 isn't a challenge status, and the final
// response has no server header.
test.each([
  [403, { 'cf-mitigated': 'challenge' }, '', 'challenge'],
  [503, PAGE, 'Solve this captcha', 'challenge'],
  [503, PAGE, 'One moment, says cloudflare', 'js-challenge'],
  [500, PAGE, 'captcha', undefined],
  [503, { 'content-type': 'text/html' }, 'captcha', undefined],
])('status %s with %o and "%s" requires the check: %s', async (status, headers, error, kind) => {
  const goTo = vi.fn();
  // Replaces the navigation on this instance, so the test page stays open. The caller must still
  // receive the very same failure.
  const interceptor = Object.assign(new CloudflareChallengeInterceptor(), { goTo });
  const failure = new HttpErrorResponse({ status, error, headers: new HttpHeaders(headers as Record<string, string>) });
  const answer = interceptor.intercept(new HttpRequest('GET', '/'), { handle: () => throwError(() => failure) });
  await expect(firstValueFrom(answer)).rejects.toBe(failure);
  const back = encodeURIComponent(btoa(location.href));
  expect(goTo.mock.calls).toEqual(kind ? [[`/security-${kind}?originalUrl=${back}`]] : []);
});
