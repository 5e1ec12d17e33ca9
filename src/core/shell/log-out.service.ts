import { Injectable, Injector, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { SsoProviderType } from '../settings/provider-kinds';
import { OnDemand } from './on-demand.service';

/** Signs the member out, also on the identity provider's site, if any. The caller asks for a confirmation first. */
@Injectable({ providedIn: 'root' })
export class LogOut {
  private readonly actions = inject(AppStateActions);
  private readonly injector = inject(Injector);
  private readonly onDemand = inject(OnDemand);

  /** Returns whether the provider's site opens. */
  async run(): Promise<boolean> {
    const { azure, ssoProvider, sessionmOauthEndpoint } = CoreEnvironment;
    if (ssoProvider === SsoProviderType.SESSIONM) {
      const back = encodeURIComponent(`${location.origin}/account/logout`);
      location.href = `${sessionmOauthEndpoint}/logout?redirect_uri=${back}`;
      return true;
    }
    await this.actions.userLoggedOut();
    if (!azure) return false;
    const file = await this.onDemand.fetch(() => import('./azure-guard.service'));
    this.injector.get(file.AzureGuardService).logout();
    return true;
  }
}
