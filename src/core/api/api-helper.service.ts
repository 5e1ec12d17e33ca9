import { HttpClient, HttpHeaders, HttpParams, HttpResponse } from '@angular/common/http';
import { Injectable, NgZone, inject } from '@angular/core';
import {
  NEVER,
  Observable,
  ReplaySubject,
  catchError,
  firstValueFrom,
  map,
  of,
  share,
  take,
  tap,
  throwError,
  timeout,
} from 'rxjs';
import { SocialLoginRequest } from '../models/credential.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { failureRecord } from '../util/failure-record';
import { Logger } from '../util/logger.service';
import { withoutAddresses } from '../util/secrets';
import { noAnswer } from '../util/within';
import { apiRoot } from './api-address';
import { GorvelRequestOptions } from './gorvel-request-options';
import { READ_LIMIT } from './native-http.interceptor';
import { ResponseCache } from './response-cache.service';

interface Reply {
  response: HttpResponse<unknown>;
  /** The model when the response arrived. `ResponseCache` may delete it before the last sharing caller reads it. */
  model: unknown;
}
type Answer = Observable<Reply>;

/** How long after the response an identical request still shares it. */
export const SHARED_FOR_MS = 3000;

/**
 * Sends requests to the platform. With `gorvelRequest`, identical requests can share one, and failures are logged and
 * passed on unchanged.
 */
@Injectable({ providedIn: 'root' })
export class ApiHelper {
  private readonly http = inject(HttpClient);
  private readonly responseCache = inject(ResponseCache);
  private readonly zone = inject(NgZone);
  private readonly logger = new Logger('ApiHelper');
  private readonly pending = new Map<string, Answer>();

  gorvelRequest<T = unknown>(options: GorvelRequestOptions): Observable<T> {
    const { url, method, params, body } = options;
    // A different model of the same response needs a request of its own.
    const builder = options.headers?.get('ui-transformer') ?? '';
    const key = `${url}_${method}_${params ?? ''}_${JSON.stringify(body ?? {})}_${builder}`;
    const isAlone = options.share === false || options.headers?.has('ui-update-cache');
    const running = isAlone ? undefined : this.pending.get(key);
    const answer = running && options.share === 'pending' ? this.join(running, key, options) : running;
    return (answer ?? this.send(key, options)).pipe(
      map((reply) => this.read(reply, options) as T),
      catchError((failure: unknown) => {
        this.report(failure, options);
        return throwError(() => failure);
      }),
    );
  }

  async authenticateWithSocial(request: SocialLoginRequest): Promise<User> {
    const users = `${CoreEnvironment.apiBaseUrl}/users`;
    const answer = await firstValueFrom(this.http.post<object>(`${users}/getorcreate`, request));
    const { authtoken } = new SocialLoginRequest(answer);
    return new User(await firstValueFrom(this.http.get<object>(`${users}/${authtoken}`)));
  }

  logout(user: User): Promise<unknown> {
    const url = `${CoreEnvironment.apiBaseUrl}/users/${user.authtoken}`;
    const headers = this.createHeaders([['ui-cache-clear', '1']]);
    return firstValueFrom(this.gorvelRequest({ method: 'delete', url, headers }));
  }

  /** Sends a message to the platform's log, if the settings enable it. */
  async apiLogger(level: string, message: string, error?: unknown): Promise<unknown> {
    const body = { level, message, eventType: 'ui-logging', error: errorText(error) };
    if (!CoreEnvironment.production) this.logger.log('This will not be logged in production: ', body);
    if (!CoreEnvironment.supportsApiLogger) return undefined;
    return firstValueFrom(this.gorvelRequest({ method: 'post', url: logAddress(), body }));
  }

  createHeaders(pairs: [name: string, value: string][]): HttpHeaders {
    return pairs.reduce((headers, [name, value]) => headers.append(name, value), new HttpHeaders());
  }

  createParams(pairs: [name: string, value: string][]): HttpParams {
    return pairs.reduce((params, [name, value]) => params.append(name, value), new HttpParams());
  }

  /** Deletes all responses, so that the next guest doesn't get them. */
  clearResponses(): void {
    this.pending.clear();
    this.responseCache.clear();
  }

  /** Shares a pending request. If it fails, sends another one, but the caller waits no longer than for a single one. */
  private join(running: Answer, key: string, options: GorvelRequestOptions): Answer {
    const silence = () => throwError(() => noAnswer({ url: options.url }));
    return running.pipe(
      catchError(() => this.send(key, options)),
      timeout({ first: READ_LIMIT, with: silence }),
    );
  }

  private send(key: string, options: GorvelRequestOptions): Answer {
    const { method, url, headers, params, body, context, share } = options;
    const responseType = options.responseType as 'json';
    const sent = { headers, params, body, context, responseType, observe: 'response' as const };
    const answer = this.http
      .request(method, url, sent)
      .pipe(map((response) => ({ response, model: this.responseCache.get(cacheKey(response)) })));
    const lifetime = share === 'pending' ? 0 : SHARED_FOR_MS;
    return share || /get|delete/.test(method) ? this.shareRequest(key, answer, lifetime) : answer;
  }

  /**
   * Shares one request between callers, and its response for `lifetime` milliseconds. Cancels the request if all callers
   * unsubscribe before the response. A failed request isn't shared any more.
   */
  private shareRequest(key: string, answer: Answer, lifetime: number): Answer {
    let answered = false;
    const shared: Answer = answer.pipe(
      take(1),
      tap({
        next: () => {
          answered = true;
          this.zone.runOutsideAngular(() => setTimeout(() => this.forget(key, shared), lifetime));
        },
        error: () => this.forget(key, shared),
      }),
      share({
        connector: () => new ReplaySubject(1),
        resetOnComplete: false,
        resetOnRefCountZero: () => (answered ? NEVER : of(true)),
      }),
    );
    this.pending.set(key, shared);
    return shared;
  }

  private forget(key: string, answer: Answer): void {
    if (this.pending.get(key) === answer) this.pending.delete(key);
  }

  /** Reads the model for each caller, because a later response may have stored a newer one. */
  private read({ response, model }: Reply, { observe, disableResponseMapping }: GorvelRequestOptions): unknown {
    if (observe !== 'response') return response.body;
    const key = cacheKey(response);
    return key && !disableResponseMapping ? this.responseCache.get(key, model) : response;
  }

  private report(failure: unknown, { method, url }: GorvelRequestOptions): void {
    // Don't report the log's own failures to the log, otherwise this never ends.
    if (failureRecord(failure).error.statusCode === 500 && url !== logAddress()) {
      const request = `${method} to ${withoutAddresses(url)}`;
      const text = `Encountered unknown error in http request. Request info: ${request}`;
      this.apiLogger('error', text, failure).catch(() => undefined);
    }
    this.logger.error('***Error***', failure);
  }

  // For other brands.
  userExists(email: string): Promise<unknown> {
    const url = `${CoreEnvironment.apiBaseUrl}/users/exists`;
    return firstValueFrom(this.gorvelRequest({ method: 'post', url, body: { email } }));
  }

  notifyCfUserNavigated(path: string): Observable<HttpResponse<unknown>> {
    const url = `${CoreEnvironment.apiBaseUrl}${`/${path}`.replace('//', '/')}`;
    return this.http.head(url, { observe: 'response' });
  }
}

function cacheKey({ headers }: HttpResponse<unknown>): string | null {
  return headers.get('ui-cache-key');
}

function logAddress(): string {
  return `${apiRoot()}/webhook/log`;
}

function errorText(error: unknown): string | undefined {
  if (error === undefined || error === null) return undefined;
  try {
    const { message, stack, name } = error as Error;
    if (!message) return withoutAddresses(String(error));
    return JSON.stringify({ message: withoutAddresses(message), stack: stack && withoutAddresses(stack), name });
  } catch {
    return 'Failed to parse and append error for logger';
  }
}
