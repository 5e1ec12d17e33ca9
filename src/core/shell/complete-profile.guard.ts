/*
 * Holds back signed-in SessionM members whose profile lacks a favourite location, accepted terms
 * or phone numbers, and sends them to the page that asks for these. Anyone else passes, also when
 * the state has no SessionM user.
 */
import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Members of SessionM must complete their profile first, if the brand requires it. */
@Injectable({ providedIn: 'root' })
export class CompleteProfileGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const user = this.state().sessionmUser;
    const asks = CoreEnvironment.ssoProvider === SsoProviderType.SESSIONM && CoreEnvironment.requireCompleteProfile;
    if (!asks || !user) return true;
    // Without a `user_profile`, both values are undefined, so the profile counts as incomplete
    // instead of causing an error.
    const { favorite_location_1: favorite, accepted_terms: accepted } = user.user_profile ?? {};
    const isComplete = !!favorite && !!accepted && !!user.phone_numbers;
    return isComplete || sendElsewhere(this.router, ['/account/complete-profile']);
  }
}
