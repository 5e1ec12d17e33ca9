import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { WayBack } from '../../core/shell/way-back.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';

/** For members. Guests sign in first, and then return to the requested page. */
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
    // Add the offer to the sign-in's URL, too. The router encodes it.
    return sendElsewhere(this.router, ['/account/login', ...(offer ? [offer] : [])]);
  }
}
