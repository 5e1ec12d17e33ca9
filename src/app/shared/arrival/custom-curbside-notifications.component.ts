import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { tellGuest } from '../../../core/facade/alerts';
import { LocationPermission } from '../../../core/native/location-permission.adapter';
import { CurbsideNotificationsBase } from '../../../core/orders/curbside-notifications.base';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { Environment } from '../../settings/environment';
import { RadarService } from './radar.service';

/** Lets the guest share the location, so that the food is ready on arrival. */
@Component({
  selector: 'app-custom-curbside-notifications',
  templateUrl: './custom-curbside-notifications.component.html',
  styleUrl: './custom-curbside-notifications.component.css',
  imports: [SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomCurbsideNotificationsComponent extends CurbsideNotificationsBase {
  private readonly platform = inject(Platform);
  private readonly radar = inject(RadarService);
  private readonly permission = inject(LocationPermission);

  readonly isApp = !!Environment.isMobileApp;
  protected readonly isShown = this.isApp || this.platform.is('mobileweb');
  protected readonly isShared = toSignal(this.radar.getLocationTrackingStatus(), { initialValue: false });

  /** Asks for the permission. After a refusal, only the settings of the phone or the browser can change it. */
  async goToSettings(): Promise<void> {
    const state = await this.permission.state().catch(() => 'prompt');
    if (state !== 'denied') await this.radar.requestLocationPermissions().catch(() => false);
    else if (this.platform.is('hybrid')) await this.radar.requestLocationPermissionsSettings().catch(() => undefined);
    else {
      const text = 'Please allow it for this site in the settings of your browser, and then try again.';
      void tellGuest(this.actions, { title: 'Your Location Is Blocked', text, button: 'Got It' });
    }
  }
}
