import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest, HttpResponseBase } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { correctPlatformTime } from '../util/platform-time';

/** Responses about baskets and orders are never cached. Others may have an old `Date`. */
const UNCACHED = /\/(baskets|\w*orders)\b/;

/** Reads the platform's time from its responses, also from refusals. */
@Injectable({ providedIn: 'root' })
export class PlatformTimeInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const sentAt = Date.now();
    const read = (response: unknown) => {
      const date = response instanceof HttpResponseBase && Date.parse(response.headers.get('Date') ?? '');
      if (date && UNCACHED.test(request.url)) correctPlatformTime(date, sentAt);
    };
    return next.handle(request).pipe(tap<HttpEvent<unknown>>({ next: read, error: read }));
  }
}
