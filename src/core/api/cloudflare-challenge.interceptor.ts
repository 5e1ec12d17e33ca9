/*
 * Watches failed responses for signs of a challenge and navigates to the matching security page,
 * while the failure still reaches the caller. On the phone, or with managed challenges enabled,
 * requests pass through untouched.
 */
import { HttpErrorResponse, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';

/** The older bot protection: leaves the app for a security check, which returns to the current page. */
@Injectable({ providedIn: 'root' })
export class CloudflareChallengeInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const { isMobileApp, enableCloudflareManagedChallengeInterceptor: managed } = CoreEnvironment;
    if (isMobileApp || managed) return next.handle(request);
    return next.handle(request).pipe(
      tap({
        error: (failure: unknown) => {
          const kind = failure instanceof HttpErrorResponse && challengeKind(failure);
          // Base64 can contain "+", "/" and "=", so it must be encoded for the query.
          if (kind) this.goTo(`/security-${kind}?originalUrl=${encodeURIComponent(btoa(location.href))}`);
        },
      }),
    );
  }

  protected goTo(address: string): void {
    location.href = address;
  }
}

function challengeKind({ headers, status, error }: HttpErrorResponse): string | undefined {
  const mitigated = headers.get('cf-mitigated');
  // This header decides alone, whatever the status: "challenge" leads to /security-challenge.
  if (mitigated) return encodeURIComponent(mitigated);
  const itsPage = headers.get('content-type')?.includes('text') && headers.get('server') === 'cloudflare';
  if (!itsPage || ![403, 503].includes(status)) return undefined;
  // Must come before the next test, because a captcha page that also mentions cloudflare would
  // otherwise count as "js-challenge".
  if (String(error).includes('captcha')) return 'challenge';
  return /challenge|cloudflare/.test(String(error)) ? 'js-challenge' : undefined;
}
