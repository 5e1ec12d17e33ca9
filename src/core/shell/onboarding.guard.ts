/*
 * Lets a route open, unless this is the phone app and its stored settings don't say that the
 * introduction was completed; then the guest is sent to `/order/app-home`.
 */
import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { needsOnboarding } from './needs-onboarding';
import { sendElsewhere } from './send-elsewhere';

/** Shows the introduction of the phone app until the guest has seen it. */
@Injectable({ providedIn: 'root' })
export class OnboardingGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  /**
   * Keeps the function, not its result, so each check reads the current settings.
   */
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const isPhoneApp = CoreEnvironment.isMobileApp && this.platform.is('hybrid');
    const isNew = isPhoneApp && needsOnboarding(this.state().mobileAppSettings);
    // `sendElsewhere` runs only for a new guest, and its result then decides about the route.
    return !isNew || sendElsewhere(this.router, ['/order/app-home']);
  }
}
