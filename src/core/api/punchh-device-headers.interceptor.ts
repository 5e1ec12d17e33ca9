/*
 * Adds two device headers to matching requests of the mobile app. The settings and the path decide
 * first, then the app state must hold both values; otherwise the request goes on as it came.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { State } from '@ngrx/store';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import type { RootState } from '../state/root.reducers';
import { pathOf } from './api-address';

/** Adds the phone's id from the loyalty program's SDK to requests that reach the program. */
@Injectable({ providedIn: 'root' })
export class PunchhDeviceHeadersInterceptor implements HttpInterceptor {
  private readonly state = inject<State<RootState>>(State);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(this.concerns(request) ? this.withDevice(request) : request);
  }

  protected concerns({ url }: HttpRequest<unknown>): boolean {
    // The pattern matches anywhere in the path. It has no `g` flag, so `test` keeps no position
    // between requests.
    return (
      !!CoreEnvironment.isMobileApp && !!CoreEnvironment.punchh && /punchh|apple\/signin|profiles/.test(pathOf(url))
    );
  }

  private withDevice(request: HttpRequest<unknown>): HttpRequest<unknown> {
    // Read for each request, so values that reach the state later count from the next request on.
    // Until the settings exist, the empty object leaves both undefined.
    const { punchhDeviceId, punchhUserAgent } = this.state.value.appState.mobileAppSettings ?? {};
    // The headers go out together or not at all.
    if (!punchhDeviceId || !punchhUserAgent) return request;
    const setHeaders = { 'punchh-app-device-id': punchhDeviceId, 'punchh-user-agent': punchhUserAgent };
    return request.clone({ setHeaders });
  }
}
