import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { addressOf } from './api-address';

/** On the web, sends cookies with requests to the page's own host. */
@Injectable({ providedIn: 'root' })
export class WithCredentialsInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const { isMobileApp, sendXhrWithCredentials } = CoreEnvironment;
    const ownHost = addressOf(request.url).hostname === location.hostname;
    const send = !isMobileApp && sendXhrWithCredentials && ownHost;
    return next.handle(send ? request.clone({ withCredentials: true }) : request);
  }
}
