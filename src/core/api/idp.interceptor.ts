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
import { markAsStrangers } from '../util/strangers-failure';
import { TOKEN_REFUSED, withBearer } from './bearer-token';
import { SessionEnd } from './session-end.service';

type Events = Observable<HttpEvent<unknown>>;

const REFRESH = '/profiles/refresh';

/**
 * Gives a member's requests their token, renews it shortly before it ends and once more when the platform refuses it.
 * Only a refused token ends the sign-in: a moment without network must not.
 */
@Injectable({ providedIn: 'root' })
export class IdpInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);
  private readonly state = inject<State<RootState>>(State);
  private readonly sessionEnd = inject(SessionEnd);
  /** A token that was due as soon as it came: the clock of this device is wrong, and only a refusal tells its end. */
  private timeless?: string;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Events {
    const member = this.member();
    return this.sendAsMember(request, next).pipe(
      catchError((failure: unknown) => {
        // Without anybody here, it may be the member herself, whose session has just ended.
        if (this.isNextAfter(member) && this.state.value.appState.authenticationOauth) markAsStrangers(failure);
        return fail(failure);
      }),
      concatMap((event) => (bringsRefreshToken(event) ? afterCipher(event) : [event])),
    );
  }

  private sendAsMember(request: HttpRequest<unknown>, next: HttpHandler): Events {
    const stored = this.state.value.appState.authenticationOauth;
    const hasOwn = request.headers.has('Authorization');
    // A session of another site has no token of the platform yet.
    if (!stored?.token || hasOwn || !needsToken(request.url)) return next.handle(request);
    const send = (token?: string | null) => next.handle(withToken(request, token));
    // Whoever wants it renewed knows what a refusal means.
    if (request.url.includes(REFRESH))
      return defer(async () => stored.getRefreshToken()).pipe(switchMap((token) => send(token)));
    if (stored.isDue() && stored.token !== this.timeless) return this.renewFirst(send, () => next.handle(request));
    return this.sendWith(stored.token, send);
  }

  /** A refusal may come late, when the token has been renewed for another request: then the new one serves here, too. */
  private sendWith(token: string, send: (token: string) => Events): Events {
    const member = this.member();
    return send(token).pipe(
      catchError((failure: unknown) => {
        if (!isStatus(failure, [401]) || this.isNextAfter(member)) return fail(failure);
        const newest = this.state.value.appState.authenticationOauth?.token;
        return newest && newest !== token ? this.sendWith(newest, send) : this.tryAgain(send, failure);
      }),
    );
  }

  private renewFirst(send: (token?: string | null) => Events, sendAsGuest: () => Events): Events {
    return this.renew().pipe(
      map((token) => () => this.lastTry(send(token ?? this.state.value.appState.authenticationOauth?.token))),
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
        if (token) return this.lastTry(send(token));
        this.signOut();
        return fail(refusal);
      }),
    );
  }

  /** Nothing newer than this token can be had, so a refusal is final. */
  private lastTry(events: Events): Events {
    return events.pipe(
      catchError((failure: unknown) => {
        if (isStatus(failure, [401])) this.signOut();
        return fail(failure);
      }),
    );
  }

  /** Requests that need this at the same time share one call. */
  private renew(force = false): Observable<string | undefined> {
    return defer(async () => {
      const member = this.member();
      const user = await this.injector.get(GorvelSSOProvider).refreshAuthentication(force);
      if (this.isNextAfter(member)) throw new Error('The session ended while it was renewed.');
      const token = user?.authToken?.token;
      const stored = this.state.value.appState.authenticationOauth;
      if (stored?.token === token && stored?.isDue()) this.timeless = token;
      return token;
    });
  }

  private member(): string | null {
    return memberKey(this.state.value.appState.authentication);
  }

  /** What one member has asked for is never sent in the name of the next, who may have a token before she has a name. */
  private isNextAfter(member: string | null): boolean {
    return !!member && member !== this.member();
  }

  /**
   * Told, not awaited: signing out may itself wait for the change that this request belongs to. A refusal that comes after
   * the member has left ends nothing, or it would take the next guest's bag.
   */
  private signOut(): void {
    if (this.state.value.appState.authenticationOauth) this.sessionEnd.tell();
  }
}

function needsToken(url: string): boolean {
  const { supportsAPIv5, apiBaseUrl, idpInterceptorIgnoredRoutes = [] } = CoreEnvironment;
  if (!supportsAPIv5 || !apiBaseUrl || !url.startsWith(apiBaseUrl)) return false;
  return !['token-exchange', ...idpInterceptorIgnoredRoutes].some((route) => url.includes(route));
}

/** Without that code the answer still counts: its tokens have been given, and would be lost. */
async function afterCipher<T>(event: T): Promise<T> {
  await fetchTokenCipher().catch(() => undefined);
  return event;
}

/** In the answer itself, or in a part of it. */
function bringsRefreshToken(event: HttpEvent<unknown>): boolean {
  const body = event instanceof HttpResponse ? event.body : null;
  if (!body || typeof body !== 'object') return false;
  return [body, ...Object.values(body)].some((part) => !!part && typeof part === 'object' && 'refreshToken' in part);
}

/** The path has room for an older kind of token, which members of this platform version don't have. */
function withToken(request: HttpRequest<unknown>, token?: string | null): HttpRequest<unknown> {
  return withBearer(request.clone({ url: request.url.replace(/\/null(?=\/|$)/, '') }), token);
}

function isStatus(failure: unknown, statuses: number[]): boolean {
  return failure instanceof HttpErrorResponse && statuses.includes(failure.status);
}

function fail(failure: unknown): Observable<never> {
  return throwError(() => failure);
}
