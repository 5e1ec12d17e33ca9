/*
 * Copies two values from the app state into the headers of matching requests, and passes other
 * requests on unchanged.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { State } from '@ngrx/store';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import type { RootState } from '../state/root.reducers';
import { pathOf } from './api-address';

/** Adds the restaurant and the session of the fraud protection to orders that are sent through the card proxy. */
@Injectable({ providedIn: 'root' })
export class KountInterceptor implements HttpInterceptor {
  private readonly state = inject<State<RootState>>(State);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!CoreEnvironment.kount || !pathOf(request.url).includes('pci/submit')) return next.handle(request);
    // Read for each request, so the headers match the restaurant that is selected at that moment.
    const { selectedLocation, kountSessionId } = this.state.value.appState;
    // Header values must be strings. A missing value is sent as an empty one, not as the text
    // "undefined".
    const setHeaders = { RestaurantExtRef: `${selectedLocation?.extref ?? ''}`, KountSessionId: kountSessionId ?? '' };
    // Requests are immutable, so the headers go into a copy.
    return next.handle(request.clone({ setHeaders }));
  }
}
