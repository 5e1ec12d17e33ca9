/*
 * Adds identifying headers to requests to the platform's host and leaves other requests alone. The
 * headers are collected asynchronously, so such a request is sent only after the device details
 * have arrived.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, defer, switchMap } from 'rxjs';
import { DeviceInfo } from '../native/device-info.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { TRACE, traceHeaders } from '../util/trace-ids';
import { isApiHost } from './api-address';

/** Adds headers with brand, device and visit to requests to the platform; on the phone, also the app's version. */
@Injectable({ providedIn: 'root' })
export class ApiHeadersInterceptor implements HttpInterceptor {
  private readonly device = inject(DeviceInfo);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!isApiHost(request.url)) return next.handle(request);
    // `defer` collects the headers at each subscription, so a repeated request gets current values
    // instead of those of the first attempt.
    return defer(() => this.headers()).pipe(switchMap((setHeaders) => next.handle(request.clone({ setHeaders }))));
  }

  private async headers(): Promise<Record<string, string>> {
    const { isMobileApp } = CoreEnvironment;
    const app = isMobileApp ? await this.device.installedApp() : undefined;
    // The device is asked for its identifier only in the phone app, and only while the storage has
    // no trace entry.
    const identifier = isMobileApp && !localStorage.getItem(TRACE) ? await this.device.identifier() : undefined;
    return {
      clientid: CoreEnvironment.apiClientId ?? '',
      'Content-Type': 'application/json',
      ...traceHeaders(identifier),
      ...(app && { 'x-app-version': app.version }),
    };
  }
}
