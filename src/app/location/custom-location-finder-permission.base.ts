import { Directive, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { askGuest } from '../../core/facade/alerts';
import { SystemSettings } from '../../core/native/system-settings.adapter';
import { GlobalModalService } from '../../core/shell/global-modal.service';
import { PushNotificationService } from '../../core/shell/push-notification.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { CustomLocationFinderMapBase } from './custom-location-finder-map.base';

/** Second brand layer of the finder: tells the owner of a phone why the app wants to know where she is, before the phone asks. */
@Directive()
export abstract class CustomLocationFinderPermissionBase extends CustomLocationFinderMapBase {
  protected readonly platform = inject(Platform);
  protected readonly modals = inject(GlobalModalService);
  private readonly prompts = inject(LocalAppStateActions);
  private readonly push = inject(PushNotificationService);
  private readonly settings = inject(SystemSettings);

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
    await this.askForPushMessages();
  }

  /** Android may leave its question open; then the settings of the phone can answer it. */
  private async askForPushMessages(): Promise<void> {
    const state = await this.push.requestPushPermissions();
    if (!this.platform.is('android') || !state?.startsWith('prompt')) return;
    const text =
      "It looks like you've denied notification services already. " +
      'Would you like to open system settings to enable notification services?';
    const question = { title: 'Open In Settings?', text, button: 'Yes', closeButton: 'No' };
    if (await askGuest(this.actions, question)) await this.settings.open('notifications');
  }

  private isAllowed(): Promise<boolean> {
    return this.nativeShell.requestLocationPermission(false, true);
  }
}
