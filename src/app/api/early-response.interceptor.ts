import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable, from, of, switchMap } from 'rxjs';
import { takeEarlyResponse } from './ahead';

/** Returns responses that were requested before the app started. Failed requests are sent again. */
@Injectable({ providedIn: 'root' })
export class EarlyResponseInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const answer = request.method === 'GET' ? takeEarlyResponse(request.urlWithParams) : undefined;
    if (!answer) return next.handle(request);
    return from(answer).pipe(switchMap((body) => (body ? of(new HttpResponse({ body })) : next.handle(request))));
  }
}
