import { HttpContextToken, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { Observable, defer, throwError, timeout } from 'rxjs';
import { SECOND, noAnswer } from '../util/within';
import { usesNativeHttp } from './api-address';

/** How long a request may wait for its response, in milliseconds; `null` for the default. */
export const TIME_LIMIT = new HttpContextToken<number | null>(() => null);

/**
 * The last interceptor. Ends requests that get no response, in the same way on all targets.
 *
 * On the phone, the native client sends the request. The app's own files still load through the web view.
 */
@Injectable({ providedIn: 'root' })
export class NativeHttpInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const native = usesNativeHttp() && /^https?:/i.test(request.url);
    const answer = native ? defer(() => this.sendNatively(request)) : next.handle(request);
    const silence = () => throwError(() => noAnswer({ url: request.url }));
    return answer.pipe(timeout({ each: patienceFor(request), with: silence }));
  }

  /** Loads the native client on demand, from the app's own files. */
  private async sendNatively(request: HttpRequest<unknown>): Promise<HttpEvent<unknown>> {
    const { NativeHttpClient } = await import('./native-http-client.service');
    return this.injector.get(NativeHttpClient).send(request);
  }
}

/**
 * By default, a guest waits half a minute at most. Changes time out earlier, so that there is time to check whether
 * they were made.
 */
function patienceFor({ context, method }: HttpRequest<unknown>): number {
  return context.get(TIME_LIMIT) ?? (method === 'GET' ? 30 : 20) * SECOND;
}
