import { HttpContextToken, HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { Observable, defer, throwError, timeout } from 'rxjs';
import { SECOND, noAnswer } from '../util/within';
import { usesNativeHttp } from './api-address';

/** How long a request may wait for its answer, in milliseconds. */
export const PATIENCE = new HttpContextToken<number | null>(() => null);

/**
 * The end of the chain, where nobody waits for ever: on all targets a request without an answer fails in the same way.
 *
 * On the phone the native client sends the request. Files of the app itself still come through the web view.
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

  /** Only a phone needs this code, and has it on board. */
  private async sendNatively(request: HttpRequest<unknown>): Promise<HttpEvent<unknown>> {
    const { NativeHttpClient } = await import('./native-http-client.service');
    return this.injector.get(NativeHttpClient).send(request);
  }
}

/** A guest waits half a minute at most. A change gets less of it: the rest is for reading whether it was made. */
function patienceFor({ context, method }: HttpRequest<unknown>): number {
  return context.get(PATIENCE) ?? (method === 'GET' ? 30 : 20) * SECOND;
}
