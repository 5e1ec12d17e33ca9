import { Directive, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { GlobalModalService } from '../../core/shell/global-modal.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { CustomLocationFinderMapBase } from './custom-location-finder-map.base';

/** Second brand layer of the finder: tells the owner of a phone why the app wants to know where she is, before the phone asks. */
@Directive()
export abstract class CustomLocationFinderPermissionBase extends CustomLocationFinderMapBase {
  protected readonly platform = inject(Platform);
  protected readonly modals = inject(GlobalModalService);
  private readonly prompts = inject(LocalAppStateActions);

  protected override async walkPermissionRoad(): Promise<void> {
    if (!this.isPhone()) return;
    const wasAsked = this.prompts.hasLocationPermissionsModalBeenCalled();
    if (this.platform.is('android')) await this.setAndroidLocationPermissions(await this.isAllowed(), wasAsked);
    else await this.setIosLocationPermissions(await this.isAllowed(), wasAsked);
  }

  private async setAndroidLocationPermissions(isAllowed: boolean, wasAsked: boolean): Promise<void> {
    if (isAllowed) return;
    if (wasAsked) await this.nativeShell.requestLocationPermission();
    else await this.openLocationModal();
  }

  /** An iPhone asks first: the reasons are for those who said no. */
  private async setIosLocationPermissions(isAllowed: boolean, wasAsked: boolean): Promise<void> {
    if (isAllowed) return;
    await this.nativeShell.requestLocationPermission();
    if (!wasAsked && !(await this.isAllowed())) await this.openLocationModal();
  }

  /** Done when the modal has closed and the phone has asked its own question, whatever the answers were. */
  private async openLocationModal(): Promise<void> {
    this.prompts.incrementLocationPermissionModalRetryCount();
    const { EnableLocationServicesComponent: component } = await import('./enable-location-services.component');
    const texts = { htmlAttributes: { 'aria-label': 'Location services' } };
    const modalOptions = { component, backdropDismiss: false, cssClass: 'dialog', ...texts };
    await new Promise((callbackOnClose) => this.modals.addModal({ modalOptions, callbackOnClose }));
    await this.nativeShell.requestLocationPermission();
  }

  private isAllowed(): Promise<boolean> {
    return this.nativeShell.requestLocationPermission(false, true);
  }
}
