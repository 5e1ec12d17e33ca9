import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';

/** Copies the bot protection's cookies to a header, for hosts that don't receive the cookies. */
@Injectable({ providedIn: 'root' })
export class PerimeterXInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!CoreEnvironment.pxEnabled) return next.handle(request);
    const perimeterX = document.cookie.split(';').filter((cookie) => cookie.trim().startsWith('_px'));
    return next.handle(request.clone({ setHeaders: { 'Content-Type': 'application/json', perimeterX } }));
  }
}
