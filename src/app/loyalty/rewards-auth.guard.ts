import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';

/** For members. Guests sign in first, and take the offer along that their link is about. */
@Injectable({ providedIn: 'root' })
export class RewardsAuthGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate({ queryParamMap, paramMap }: ActivatedRouteSnapshot): boolean {
    const { authentication, cognitoUser } = this.state();
    if (authentication && (Environment.supportsAPIv5 || cognitoUser)) return true;
    if (cognitoUser) return sendElsewhere(this.router, ['/']);
    const offer = queryParamMap.get('deep_link_sub1') || paramMap.get('offer') || queryParamMap.get('offerParam');
    // The router keeps it one part of the address, whatever signs it holds.
    return sendElsewhere(this.router, ['/account/login', ...(offer ? [offer] : [])]);
  }
}
