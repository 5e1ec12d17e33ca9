import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { EmailComposer } from '../native/email-composer.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { DashboardService } from '../shell/dashboard.service';
import { NativeShellService } from '../shell/native-shell.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { PreferencesForm, preferencesForm } from './preferences';

/** For pages about a member's account. */
@Injectable({ providedIn: 'root' })
export class SettingsService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly dashboard = inject(DashboardService);
  private readonly nativeShell = inject(NativeShellService);
  private readonly email = inject(EmailComposer);
  /** Ids of duplicate addresses whose deletion was requested. */
  private readonly deletedAddresses = new Set<number>();

  /** Loads the member's preferences, because those in the state may be missing or outdated. */
  async createContactOptionsForm(): Promise<PreferencesForm> {
    if (CoreEnvironment.supportsAPIv5) {
      const { emailOptIn, marketingSms, pushOptIn } = await this.actions.getCognitoUser();
      return preferencesForm({ optin: emailOptIn, marketingsms: marketingSms, pushOptIn });
    }
    await this.actions.getContactOptions();
    const { optin, sms_opt_in } = this.state().contactOptions ?? {};
    return preferencesForm({ optin, marketingsms: sms_opt_in });
  }

  /** Removes duplicates. A setting also deletes them on the platform. */
  filterDuplicateAddresses(addresses: UserDeliveryAddress[] | null | undefined): UserDeliveryAddress[] {
    const kept = this.dashboard.filterDuplicateAddresses(addresses);
    if (CoreEnvironment.autoDeleteDuplicateAddresses) {
      const repeated = addresses?.filter(
        (address) => !kept.includes(address) && !this.deletedAddresses.has(address.id),
      );
      for (const address of repeated ?? []) {
        this.deletedAddresses.add(address.id);
        this.actions.deleteUserDeliveryAddress(address).catch(() => undefined);
      }
    }
    return kept;
  }

  /** Opens an e-mail or a page to request the deletion of the account. */
  async openEmail(link = CoreEnvironment.guestRelationsLink ?? ''): Promise<void> {
    const isWritten = link.startsWith('mailto:') && (await this.email.write(link.slice(7), 'Cancel Account'));
    if (!isWritten) this.nativeShell.launchBrowser(link);
  }
}
