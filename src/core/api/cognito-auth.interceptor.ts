import { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import { State } from '@ngrx/store';
import { Observable, defer, switchMap } from 'rxjs';
import { GorvelSSOProvider } from '../providers/sso-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import type { RootState } from '../state/root.reducers';
import { isApiHost, pathOf } from './api-address';
import { withBearer } from './bearer-token';

/** Adds the token of the older identity service. Before a read, renews it if it expires within five minutes. */
@Injectable({ providedIn: 'root' })
export class CognitoAuthInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);
  private readonly state = inject<State<RootState>>(State);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!this.token || !concerns(request)) return next.handle(request);
    // Read the token only now, because `refresh()` replaces it.
    const send = () => next.handle(withBearer(request, this.token?.access_token));
    return this.isDue(request) ? defer(() => this.refresh()).pipe(switchMap(send)) : send();
  }

  private get token() {
    return this.state.value.appState.authenticationOauth;
  }

  private isDue({ method, url }: HttpRequest<unknown>): boolean {
    if (method !== 'GET' || pathOf(url).includes('authorization')) return false;
    const minute = (seconds: number) => Math.floor(seconds / 60);
    return minute(Date.now() / 1000) + 5 >= minute(this.token?.expires_at ?? 0);
  }

  private async refresh(): Promise<void> {
    await this.injector.get(GorvelSSOProvider).refreshAuthentication();
  }
}

function concerns({ method, url }: HttpRequest<unknown>): boolean {
  const { cognito, ssoProvider } = CoreEnvironment;
  if (!cognito || !ssoProvider?.includes(SsoProviderType.COGNITO) || !isApiHost(url)) return false;
  return /cognito|zarovevi/.test(pathOf(url)) || (method === 'DELETE' && pathOf(url).includes('user'));
}
