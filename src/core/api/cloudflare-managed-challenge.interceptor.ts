import { HttpErrorResponse, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, defer, filter, firstValueFrom, map, merge, switchMap, throwError } from 'rxjs';
import { InAppBrowser } from '../native/in-app-browser.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { addressOf, apiAddress, isApiHost, usesNativeHttp } from './api-address';
import { clearanceOf, storeClearance } from './native-clearance';
import { TurnstileFailure, TurnstileOverlay } from './turnstile-overlay.service';

const ACTIVE = 'turnstile_active';
const BROWSER_OPTIONS = 'location=no,clearcache=yes,cleardata=yes,clearsessioncache=yes,footer=no,toolbar=no';

/**
 * When the bot protection blocks a request, obtains a clearance and sends the request again. Other requests that are
 * blocked meanwhile wait for the same clearance. If this page can't show the challenge, leaves the app for it.
 */
@Injectable({ providedIn: 'root' })
export class CloudflareManagedChallengeInterceptor implements HttpInterceptor {
  private readonly browser = inject(InAppBrowser);
  private readonly overlay = inject(TurnstileOverlay);
  private clearance?: Promise<void>;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!CoreEnvironment.enableCloudflareManagedChallengeInterceptor) return next.handle(request);
    // The clearance is a cookie of the platform's host.
    const withCookies = isCrossOrigin() && !usesNativeHttp() && isApiHost(request.url);
    const sent = withCookies ? request.clone({ withCredentials: true }) : request;
    return next.handle(sent).pipe(
      catchError((failure: unknown) => {
        const obtain = isChallenge(failure) ? this.clearanceMethod() : undefined;
        if (obtain) return defer(() => this.share(obtain)).pipe(switchMap(() => next.handle(sent)));
        if (isChallenge(failure)) this.leaveForChallenge();
        return throwError(() => failure);
      }),
    );
  }

  protected goTo(address: string): void {
    location.href = address;
  }

  /** Returns a function that obtains a clearance without leaving the app; `undefined` if that is impossible. */
  private clearanceMethod(): (() => Promise<void>) | undefined {
    const { enableCloudflareTurnstile, cloudflareTurnstileSiteKey } = CoreEnvironment;
    if (usesNativeHttp()) return () => this.passInBrowser();
    const turnstile = enableCloudflareTurnstile && cloudflareTurnstileSiteKey && !isCrossOrigin();
    return turnstile ? () => this.passOnOverlay() : undefined;
  }

  private share(obtain: () => Promise<void>): Promise<void> {
    return (this.clearance ??= this.runAndReport(obtain).finally(() => (this.clearance = undefined)));
  }

  /** Reports the challenge's start and end to other scripts on the page, through session storage and a window event. */
  private async runAndReport(obtain: () => Promise<void>): Promise<void> {
    const end = (detail: { success: boolean; error?: unknown }) => {
      sessionStorage.removeItem(ACTIVE);
      window.dispatchEvent(new CustomEvent('turnstile_complete', { detail }));
    };
    sessionStorage.setItem(ACTIVE, 'true');
    try {
      await obtain();
      end({ success: true });
    } catch (error) {
      end({ success: false, error });
      throw error;
    }
  }

  private async passOnOverlay(): Promise<void> {
    try {
      await this.overlay.obtainClearance();
    } catch (error) {
      if (error instanceof TurnstileFailure) this.leaveForChallenge();
      throw error;
    }
  }

  /** Shows the challenge in an in-app browser. Throws if it fails or if the guest closes the browser. */
  private async passInBrowser(): Promise<void> {
    const opened = this.browser.open(challengePage(`${apiAddress().origin}/hello`), BROWSER_OPTIONS);
    const end = await firstValueFrom(
      merge(opened.loadStart.pipe(map(addressOf), filter(isEnd)), opened.exit.pipe(map(() => undefined))),
    );
    if (!end || !isClearance(end)) throw new Error('Unable to obtain challenge clearance');
    storeClearance(clearanceOf(end));
    opened.close();
  }

  private leaveForChallenge(): void {
    sessionStorage.removeItem(ACTIVE);
    this.goTo(challengePage(location.href));
  }
}

function isCrossOrigin(): boolean {
  return location.host !== apiAddress().host;
}

function isChallenge(failure: unknown): boolean {
  return failure instanceof HttpErrorResponse && failure.headers.get('cf-mitigated') === 'challenge';
}

/** Whether this is the platform's page with the clearance. No other may set cookies and headers. */
function isClearance({ host, pathname }: URL): boolean {
  return host === apiAddress().host && pathname === '/hello';
}

function isEnd(address: URL): boolean {
  return isClearance(address) || address.href.includes('cf_fail');
}

function challengePage(returnTo: string): string {
  return `${apiAddress().origin}/managed-challenge-redirect?url=${encodeURIComponent(btoa(returnTo))}`;
}
