import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, defer, switchMap } from 'rxjs';
import { DeviceInfo } from '../native/device-info.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { isApiHost } from './api-address';
import { TraceIds } from './trace-ids.service';

/** Tells the platform which brand calls, from which device and visit, and with which version of the app. */
@Injectable({ providedIn: 'root' })
export class ApiHeadersInterceptor implements HttpInterceptor {
  private readonly ids = inject(TraceIds);
  private readonly device = inject(DeviceInfo);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!isApiHost(request.url)) return next.handle(request);
    return defer(() => this.headers()).pipe(switchMap((setHeaders) => next.handle(request.clone({ setHeaders }))));
  }

  private async headers(): Promise<Record<string, string>> {
    const app = CoreEnvironment.isMobileApp ? await this.device.installedApp() : undefined;
    return {
      clientid: CoreEnvironment.apiClientId ?? '',
      'Content-Type': 'application/json',
      'x-gvapi-trace-id': await this.ids.traceId(),
      'x-gvapi-session-id': this.ids.sessionId(),
      ...(app && { 'x-app-version': app.version }),
    };
  }
}
