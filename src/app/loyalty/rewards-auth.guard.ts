import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { WayBack } from '../../core/shell/way-back.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';

/** For members. Guests sign in first, and then come back to the page that they have asked for. */
@Injectable({ providedIn: 'root' })
export class RewardsAuthGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;
  private readonly wayBack = inject(WayBack);

  canActivate({ queryParamMap, paramMap }: ActivatedRouteSnapshot, { url }: RouterStateSnapshot): boolean {
    const { authentication, cognitoUser } = this.state();
    if (authentication && (Environment.supportsAPIv5 || cognitoUser)) return true;
    if (cognitoUser) return sendElsewhere(this.router, ['/']);
    this.wayBack.remember(url);
    const offer = queryParamMap.get('deep_link_sub1') || paramMap.get('offer') || queryParamMap.get('offerParam');
    // An offer stands in the address of the sign-in, too. The router keeps it one part of the address, whatever signs it holds.
    return sendElsewhere(this.router, ['/account/login', ...(offer ? [offer] : [])]);
  }
}
