/*
 * Admits a guest to a route only with an `authentication` in the state and without `guestOnly`.
 * Otherwise `sendElsewhere` gets `/` as the target, and its result is the guard's answer.
 */
import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

@Injectable({ providedIn: 'root' })
export class AuthenticatedGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    return (!!this.state().authentication && !CoreEnvironment.guestOnly) || sendElsewhere(this.router, ['/']);
  }
}
