/*
 * Marks each request that passes through it with the name `UtilService` gives at that moment.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { UtilService } from '../util/util.service';

/** Adds "ios", "android", "kiosk" or "web" to every request. */
@Injectable({ providedIn: 'root' })
export class PlatformHeaderInterceptor implements HttpInterceptor {
  private readonly util = inject(UtilService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // Requests are immutable, so the header goes on a clone. `setHeaders` replaces a value the
    // request already has under that name.
    return next.handle(request.clone({ setHeaders: { 'gorvel-platform': this.util.platformName() } }));
  }
}
