import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { modalCloser } from '../../core/shell/modal-closer';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { CompanyPages } from '../settings/company-pages';

/** Tells why the app wants to know where the phone is. Whoever opens it decides what comes after. */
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

  /** The modal closes only when the phone has its answer, or its opener would ask at the same time. */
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
