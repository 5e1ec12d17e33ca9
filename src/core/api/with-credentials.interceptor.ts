/*
 * Compares the host of each request with the page's host and hands the request on, either
 * unchanged or as a copy that carries credentials.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { addressOf } from './api-address';

/** With `sendXhrWithCredentials`, sends cookies to the page's own host, except in the phone app. */
@Injectable({ providedIn: 'root' })
export class WithCredentialsInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const { isMobileApp, sendXhrWithCredentials } = CoreEnvironment;
    // `location.hostname` has no port, so another port on the same host doesn't count as foreign.
    const ownHost = addressOf(request.url).hostname === location.hostname;
    const send = !isMobileApp && sendXhrWithCredentials && ownHost;
    // An `HttpRequest` is immutable, so the flag needs a clone.
    return next.handle(send ? request.clone({ withCredentials: true }) : request);
  }
}
