import {
  HttpErrorResponse,
  HttpEvent,
  HttpHandler,
  HttpInterceptor,
  HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { State } from '@ngrx/store';
import { Observable, catchError, concatMap, defer, map, switchMap, throwError } from 'rxjs';
import { fetchTokenCipher } from '../models/auth-token.model';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { memberKey } from '../state/member';
import type { RootState } from '../state/root.reducers';
import { markAsHandled } from '../util/handled-failure';
import { TOKEN_REFUSED, withBearer } from './bearer-token';
import { SessionEnd } from './session-end.service';

type Events = Observable<HttpEvent<unknown>>;

const REFRESH = '/profiles/refresh';

/**
 * Adds the member's token to requests to the platform. Renews it shortly before it expires, or after a refusal. Signs
 * the member out only if the platform refuses the token, not if the connection is lost.
 */
@Injectable({ providedIn: 'root' })
export class IdpInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);
  private readonly state = inject<State<RootState>>(State);
  private readonly sessionEnd = inject(SessionEnd);
  /**
   * A new token that already seems expired, because the device's clock is wrong. It is used until the platform refuses
   * it.
   */
  private tokenWithWrongClock?: string;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Events {
    const member = this.member();
    return this.sendAsMember(request, next).pipe(
      catchError((failure: unknown) => {
        // Hide the failure from the next person. If the platform has ended the session, an alert says so.
        if (this.hasSessionEnded(member)) markAsHandled(failure);
        return fail(failure);
      }),
      concatMap((event) => (hasRefreshToken(event) ? awaitCipher(event) : [event])),
    );
  }

  private sendAsMember(request: HttpRequest<unknown>, next: HttpHandler): Events {
    const stored = this.state.value.appState.authenticationOauth;
    const hasOwn = request.headers.has('Authorization');
    // A session from another site has no token of the platform yet.
    if (!stored?.token || hasOwn || !needsToken(request.url)) return next.handle(request);
    const send = (token?: string | null) => next.handle(withToken(request, token));
    // The caller of the renewal handles a refusal itself.
    if (request.url.includes(REFRESH))
      return defer(async () => stored.getRefreshToken()).pipe(switchMap((token) => send(token)));
    if (stored.isExpiringSoon() && stored.token !== this.tokenWithWrongClock)
      return this.renewFirst(send, () => next.handle(request));
    return this.sendWith(stored.token, send);
  }

  /** Sends the request. After a refusal, retries with a new token, which another request may already have obtained. */
  private sendWith(token: string, send: (token: string) => Events): Events {
    const member = this.member();
    return send(token).pipe(
      catchError((failure: unknown) => {
        if (!isStatus(failure, [401]) || this.hasSessionEnded(member)) return fail(failure);
        const newest = this.state.value.appState.authenticationOauth?.token;
        return newest && newest !== token ? this.sendWith(newest, send) : this.tryAgain(send, failure);
      }),
    );
  }

  private renewFirst(send: (token?: string | null) => Events, sendAsGuest: () => Events): Events {
    return this.renew().pipe(
      map((token) => () => this.signOutIfRefused(send(token ?? this.state.value.appState.authenticationOauth?.token))),
      catchError((failure: unknown) => {
        if (!isStatus(failure, TOKEN_REFUSED)) return fail(failure);
        this.signOut();
        return [sendAsGuest];
      }),
      switchMap((sendNow) => sendNow()),
    );
  }

  private tryAgain(send: (token: string) => Events, refusal: unknown): Events {
    return this.renew(true).pipe(
      catchError((failure: unknown) => {
        if (isStatus(failure, TOKEN_REFUSED)) this.signOut();
        return fail(refusal);
      }),
      switchMap((token) => {
        if (token) return this.signOutIfRefused(send(token));
        this.signOut();
        return fail(refusal);
      }),
    );
  }

  /** Signs out after a refusal, because there is no newer token. */
  private signOutIfRefused(events: Events): Events {
    return events.pipe(
      catchError((failure: unknown) => {
        if (isStatus(failure, [401])) this.signOut();
        return fail(failure);
      }),
    );
  }

  /** Renews the token if necessary, and returns the current one. Concurrent calls share one request. */
  private renew(force = false): Observable<string | undefined> {
    return defer(async () => {
      const member = this.member();
      const user = await this.injector.get(GorvelSSOProvider).refreshAuthentication(force);
      if (this.hasSessionEnded(member)) throw new Error('The session ended while it was renewed.');
      const token = user.authToken?.token;
      const stored = this.state.value.appState.authenticationOauth;
      if (stored?.token === token && stored?.isExpiringSoon()) this.tokenWithWrongClock = token;
      return token;
    });
  }

  private member(): string | null {
    return memberKey(this.state.value.appState.authentication);
  }

  /**
   * Whether this member is no longer signed in. Never retry their request, because the token may belong to the next
   * member.
   */
  private hasSessionEnded(member: string | null): boolean {
    return !!member && member !== this.member();
  }

  /**
   * Doesn't wait for the sign-out, because that may itself wait for this request. Ignores a refusal after a sign-out,
   * otherwise it would delete the next guest's basket.
   */
  private signOut(): void {
    if (this.state.value.appState.authenticationOauth) this.sessionEnd.report();
  }
}

function needsToken(url: string): boolean {
  const { supportsAPIv5, apiBaseUrl, idpInterceptorIgnoredRoutes = [] } = CoreEnvironment;
  if (!supportsAPIv5 || !apiBaseUrl || !url.startsWith(apiBaseUrl)) return false;
  return !['token-exchange', ...idpInterceptorIgnoredRoutes].some((route) => url.includes(route));
}

/** Loads the cipher. If that fails, emits the response anyway, otherwise its tokens would be lost. */
async function awaitCipher<T>(event: T): Promise<T> {
  await fetchTokenCipher().catch(() => undefined);
  return event;
}

/** Whether the body, or a record in it, has a refresh token. */
function hasRefreshToken(event: HttpEvent<unknown>): boolean {
  const body = event instanceof HttpResponse ? event.body : null;
  if (!body || typeof body !== 'object') return false;
  return [body, ...Object.values(body)].some((part) => !!part && typeof part === 'object' && 'refreshToken' in part);
}

/** Removes "null" from the path, where older versions of the platform expect a token. */
function withToken(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  return withBearer(request.clone({ url: request.url.replace(/\/null(?=\/|$)/, '') }), token);
}

function isStatus(failure: unknown, statuses: number[]): boolean {
  return failure instanceof HttpErrorResponse && statuses.includes(failure.status);
}

function fail(failure: unknown): Observable<never> {
  return throwError(() => failure);
}
