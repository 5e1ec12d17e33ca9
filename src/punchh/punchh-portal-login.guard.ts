/*
 * Sends guests to the loyalty program's hosted page when they open a guarded route. The guard
 * works out whether the portal is in use and which page to open, and leaves the decision to
 * `hostedSignIn`.
 */
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { CanActivate } from '@angular/router';
import { freshSignInPage, hostedQuery } from '../core/identity/hosted-query';
import { CoreEnvironment } from '../core/settings/core-environment';
import { SsoProviderType } from '../core/settings/provider-kinds';
import { hostedSignIn } from '../core/shell/hosted-sign-in';

/** URL of the loyalty program's page for sign-in and sign-up. */
export function portalAddress(host: string): string {
  // Read at each call, so settings changed after startup take effect.
  const { punchhEndpoint, punchhResponseType, punchhClientId, punchhRedirectUri } = CoreEnvironment;
  return freshSignInPage(punchhEndpoint, hostedQuery(punchhResponseType, punchhClientId, punchhRedirectUri), host);
}

/** Redirects guests to the loyalty program's sign-in, if the settings say so. */
@Injectable({ providedIn: 'root' })
export class PunchhPortalLoginGuard implements CanActivate {
  private readonly host = inject(DOCUMENT).location.hostname;
  private readonly admit = hostedSignIn();

  canActivate(): boolean {
    const { ssoProvider, punchhUseRedirectPortal, punchhRedirectUri: callback } = CoreEnvironment;
    // Both are needed: the loyalty program as sign-in provider, and the portal switched on.
    const isUsed = ssoProvider === SsoProviderType.PUNCHH && punchhUseRedirectPortal;
    return this.admit({ isUsed, page: portalAddress(this.host), callback });
  }
}
