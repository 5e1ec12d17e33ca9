/*
 * Builds the addresses with `AzureService` and leaves opening them to three helpers, which are set
 * up once per instance. `canActivate` passes its page to the sign-in helper and returns that
 * helper's answer to the router. `logout` chooses between the browser above the app and ordinary
 * navigation.
 */
import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate } from '@angular/router';
import { AzureService } from '../identity/azure.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { callbackBrowser } from './callback-browser';
import { hostedSignIn } from './hosted-sign-in';
import { siteOpener } from './site-opener';

/** Opens the sign-in and sign-out pages of Azure AD B2C. */
@Injectable({ providedIn: 'root' })
export class AzureGuardService implements CanActivate {
  private readonly azure = inject(AzureService);
  private readonly state = inject(AppStateSelectors).now;
  private readonly openSignIn = hostedSignIn();
  private readonly goTo = siteOpener();
  private readonly openAbove = callbackBrowser();

  /** With `isSignUp` in the route's data, opens the page for new members. */
  canActivate({ data }: Pick<ActivatedRouteSnapshot, 'data'>): boolean {
    return this.openSignIn({
      isUsed: CoreEnvironment.azure,
      page: this.azure.redirectUri(!!data['isSignUp']),
      callback: CoreEnvironment.azureRedirectUri,
      exits: logoutExits('/'),
    });
  }

  logout(): void {
    const page = this.azure.logout();
    // There is no callback to wait for here, hence `null`: only reaching the logout address leads
    // back, to the stored `redirect` or else `/location`.
    if (CoreEnvironment.isMobileApp) this.openAbove(page, null, logoutExits(this.state().redirect || '/location'));
    else this.goTo(page);
  }
}

/**
 * Maps the address that ends a sign-out to the app's page to show next.
 */
function logoutExits(page: string): Record<string, string> {
  return { [CoreEnvironment.azureLogoutRedirectUri ?? '']: page };
}
