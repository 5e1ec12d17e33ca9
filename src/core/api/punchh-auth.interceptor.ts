/*
 * Gives selected requests a bearer token taken from the app state when they are sent. `concerns`
 * selects by settings, host, path and method, and `token` picks the credential by the sign-in
 * provider. Requests that don't qualify go on unchanged.
 */
import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { State } from '@ngrx/store';
import { Observable } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import type { RootState } from '../state/root.reducers';
import { isApiHost, pathOf } from './api-address';
import { withBearer } from './bearer-token';

/** Adds the loyalty program's token, for versions before 5 of the platform. */
@Injectable({ providedIn: 'root' })
export class PunchhAuthInterceptor implements HttpInterceptor {
  private readonly state = inject<State<RootState>>(State);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // This decides for each provider, so a loyalty token alone, without `authenticationOauth`,
    // adds nothing.
    const signedIn = this.state.value.appState.authenticationOauth;
    return next.handle(signedIn && concerns(request) ? withBearer(request, this.token()) : request);
  }

  private token(): string | null | undefined {
    const { authenticationOauth, authenticationOauthLoyalty, authentication } = this.state.value.appState;
    if (CoreEnvironment.ssoProvider !== SsoProviderType.COGNITO) return authenticationOauth?.access_token;
    const profile = authentication?.idpProfile as Record<string, string> | undefined;
    // The first value that isn't null or undefined wins, so the ids from the profile serve only
    // while there is no loyalty token.
    return (
      authenticationOauthLoyalty?.access_token ?? profile?.['primary_idp_id'] ?? profile?.['sub'] ?? profile?.['uuid']
    );
  }
}

function concerns({ method, url }: HttpRequest<unknown>): boolean {
  if (!CoreEnvironment.punchh || CoreEnvironment.supportsAPIv5 || !isApiHost(url)) return false;
  // A `DELETE` whose path contains `user` qualifies even without `punchhv2`; a `GET` of the same
  // path doesn't.
  return pathOf(url).includes('punchhv2') || (method === 'DELETE' && pathOf(url).includes('user'));
}
