import { HttpEvent, HttpHandler, HttpHeaders, HttpInterceptor, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, concatMap, of } from 'rxjs';
import { Cache, newKey } from './cache.service';
import { ResponseCache } from './response-cache.service';

const PASSED_ON = ['ui-transformer', 'ui-response-transformer'];

/** Responds from the cache. Otherwise sends the request, and stores the response and its model. */
@Injectable({ providedIn: 'root' })
export class CachingInterceptor implements HttpInterceptor {
  protected readonly cache: Cache = inject(Cache);
  private readonly responseCache = inject(ResponseCache);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const stored = this.cache.get(request);
    if (stored) return of(stored.clone());
    const isSameSession = this.responseCache.sessionCheck();
    const keep = (response: HttpResponse<unknown>) => this.keep(request, response, isSameSession);
    return next
      .handle(withoutCacheHeaders(request))
      .pipe(concatMap((event) => (event instanceof HttpResponse ? keep(event) : of(event))));
  }

  /** Stores the model before it emits the response, because callers read the model at once. */
  private keep(request: HttpRequest<unknown>, response: HttpResponse<unknown>, isSameSession: () => boolean) {
    const marked = response.clone({ headers: cacheHeadersOf(request) });
    return this.cache.set(request, marked, Number(request.headers.get('ui-cache-ttl')), isSameSession);
  }
}

/** The only response headers that the caller gets: the key of the model, and how it was built. */
function cacheHeadersOf({ headers }: HttpRequest<unknown>): HttpHeaders {
  const key = headers.get('ui-cache-key') ?? newKey();
  return PASSED_ON.reduce(
    (marks, name) => {
      const value = headers.get(name);
      return value === null ? marks : marks.set(name, value);
    },
    new HttpHeaders({ 'ui-cache-key': key }),
  );
}

/** Removes the "ui-" headers, which only the app uses. */
function withoutCacheHeaders(request: HttpRequest<unknown>): HttpRequest<unknown> {
  const marks = request.headers.keys().filter((name) => name.toLowerCase().startsWith('ui-'));
  const headers = marks.reduce((rest, name) => rest.delete(name), request.headers);
  return marks.length ? request.clone({ headers }) : request;
}
