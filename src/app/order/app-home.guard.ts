/*
 * Decides from the state of the app's settings whether a route opens or redirects to the recent
 * orders.
 */
import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';

/** Opens the onboarding only until it is complete. */
@Injectable({ providedIn: 'root' })
export class AppHomeGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    // Without settings the onboarding counts as incomplete, so the route opens and nothing is
    // redirected.
    return !this.state().mobileAppSettings?.onboardingComplete || sendElsewhere(this.router, ['/order/recent']);
  }
}
