import { HttpEvent, HttpHandler, HttpHeaders, HttpInterceptor, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, concatMap, of } from 'rxjs';
import { Cache, newKey } from './cache.service';
import { ResponseCache } from './response-cache.service';

const PASSED_ON = ['ui-transformer', 'ui-response-transformer'];

/** Answers from the cache, or lets the request go out and keeps its answer and the model built from it. */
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
      .handle(withoutMarks(request))
      .pipe(concatMap((event) => (event instanceof HttpResponse ? keep(event) : of(event))));
  }

  /** The response travels on only when its model is stored, so that whoever asked finds it. */
  private keep(request: HttpRequest<unknown>, response: HttpResponse<unknown>, isSameSession: () => boolean) {
    const marked = response.clone({ headers: marksOf(request) });
    return this.cache.set(request, marked, Number(request.headers.get('ui-cache-ttl')), isSameSession);
  }
}

/** All that the caller sees of the response's headers: under which key its model lies, and how it was built. */
function marksOf({ headers }: HttpRequest<unknown>): HttpHeaders {
  const key = headers.get('ui-cache-key') ?? newKey();
  return PASSED_ON.reduce(
    (marks, name) => {
      const value = headers.get(name);
      return value === null ? marks : marks.set(name, value);
    },
    new HttpHeaders({ 'ui-cache-key': key }),
  );
}

/** The "ui-" headers are for this app alone. */
function withoutMarks(request: HttpRequest<unknown>): HttpRequest<unknown> {
  const marks = request.headers.keys().filter((name) => name.toLowerCase().startsWith('ui-'));
  const headers = marks.reduce((rest, name) => rest.delete(name), request.headers);
  return marks.length ? request.clone({ headers }) : request;
}
