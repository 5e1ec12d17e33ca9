/*
 * Prepares requests to the platform's host for its CDN and, depending on the settings, redirects
 * them to the page's host. Requests to other hosts pass unchanged, as do all requests while the
 * CDN is disabled.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { addressOf, isApiHost } from './api-address';

/** Adds the headers that the platform's CDN needs. On the web or a kiosk, may send requests to the page's own host. */
@Injectable({ providedIn: 'root' })
export class ApiCdnInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!CoreEnvironment.enableApiCdn || !isApiHost(request.url)) return next.handle(request);
    const setHeaders = {
      clientid: CoreEnvironment.apiClientId ?? '',
      'x-gorvel-api': '1',
      'Content-Type': 'application/json',
    };
    return next.handle(request.clone({ setHeaders, url: this.address(request.url) }));
  }

  private address(url: string): string {
    const { isMobileApp, switchApiHostToHostDomainForWeb } = CoreEnvironment;
    const local = location.origin.includes('localhost');
    if (isMobileApp || !switchApiHostToHostDomainForWeb || local) return url;
    return url.replace(addressOf(url).origin, location.origin);
  }
}
