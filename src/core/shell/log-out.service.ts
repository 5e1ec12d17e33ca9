import { Injectable, Injector, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { onDemand } from '../util/on-demand';

/** Signs the member out, also on the site of the identity provider. The caller asks for a confirmation first. */
@Injectable({ providedIn: 'root' })
export class LogOut {
  private readonly actions = inject(AppStateActions);
  private readonly injector = inject(Injector);

  /** Returns whether the provider's site opens. Otherwise the caller opens the next page. */
  async run(): Promise<boolean> {
    const { azure, ssoProvider, sessionmOauthEndpoint } = CoreEnvironment;
    if (ssoProvider === SsoProviderType.SESSIONM) {
      const back = encodeURIComponent(`${location.origin}/account/logout`);
      location.href = `${sessionmOauthEndpoint}/logout?redirect_uri=${back}`;
      return true;
    }
    await this.actions.userLoggedOut();
    if (!azure) return false;
    const file = await onDemand(() => import('./azure-guard.service'));
    this.injector.get(file.AzureGuardService).logout();
    return true;
  }
}
