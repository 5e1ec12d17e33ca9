import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { modalCloser } from '../../core/shell/modal-closer';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { CompanyPages } from '../settings/company-pages';

/** Explains why the app needs the phone's position, and lets the guest allow it. */
@Component({
  selector: 'app-enable-location-services',
  templateUrl: './enable-location-services.component.html',
  styleUrl: './enable-location-services.component.css',
  imports: [TranslatePipe],
})
export class EnableLocationServicesComponent {
  readonly privacyPolicyLink = CompanyPages.privacy;
  private readonly nativeShell = inject(NativeShellService);
  private readonly close = modalCloser();

  /** Closes only after the guest has answered the phone's question. Otherwise the opener would ask at the same time. */
  async enableLocationServices(): Promise<void> {
    await this.nativeShell.requestLocationPermission({ askSettings: true, isTap: true }).catch(() => false);
    await this.close();
  }

  dismissModal(): void {
    void this.close();
  }

  openPrivacyPolicy(): void {
    this.nativeShell.launchBrowser(this.privacyPolicyLink);
  }
}
