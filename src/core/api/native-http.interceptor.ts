import { HttpContextToken, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { Observable, defer, throwError, timeout } from 'rxjs';
import { SECOND, noAnswer } from '../util/within';
import { usesNativeHttp } from './api-address';
import type { NativeHttpClient } from './native-http-client.service';

/** How long a guest waits for a read at most, in milliseconds. */
export const READ_LIMIT = 30 * SECOND;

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
  private client?: NativeHttpClient;

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const native = usesNativeHttp() && /^https?:/i.test(request.url);
    const answer = native ? defer(() => this.sendNatively(request)) : next.handle(request);
    const silence = () => throwError(() => noAnswer({ url: request.url }));
    return answer.pipe(timeout({ each: patienceFor(request), with: silence }));
  }

  /**
   * Loads the native client with the first request, from the app's own files. Later requests don't call `import()`,
   * because the browser may render a frame before it resolves, which takes up to 0.2 seconds on a slow phone.
   */
  private async sendNatively(request: HttpRequest<unknown>): Promise<HttpEvent<unknown>> {
    this.client ??= this.injector.get((await import('./native-http-client.service')).NativeHttpClient);
    return this.client.send(request);
  }
}

/** By default, changes time out earlier than reads, so that there is time to check whether they were made. */
function patienceFor({ context, method }: HttpRequest<unknown>): number {
  return context.get(TIME_LIMIT) ?? (method === 'GET' ? READ_LIMIT : 20 * SECOND);
}
