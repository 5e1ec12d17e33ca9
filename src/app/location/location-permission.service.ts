import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { askGuest } from '../../core/facade/alerts';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { SystemSettings } from '../../core/native/system-settings.adapter';
import { GlobalModalService } from '../../core/shell/global-modal.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { PushNotificationService } from '../../core/shell/push-notification.service';
import { stayCheck } from '../../core/shell/stay-check';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';

/** Asks for the phone's position, and explains why the app needs it. */
@Injectable({ providedIn: 'root' })
export class LocationPermission {
  private readonly platform = inject(Platform);
  private readonly modals = inject(GlobalModalService);
  private readonly actions = inject(AppStateActions);
  private readonly prompts = inject(LocalAppStateActions);
  private readonly nativeShell = inject(NativeShellService);
  private readonly push = inject(PushNotificationService);
  private readonly settings = inject(SystemSettings);
  private readonly router = inject(Router);

  /**
   * Asks for the permission, and resolves when the guest has answered all questions. Never settles if the guest leaves
   * the page before. Otherwise the finder would go on, and the phone itself would ask for the permission over the next
   * page. Set `waitsForDialogs` to `false` in a finder that is itself a dialog.
   */
  async ask({ waitsForDialogs = true } = {}): Promise<void> {
    const isDue = stayCheck(this.router);
    const wasAsked = this.prompts.hasLocationPermissionsModalBeenCalled();
    if (await this.nativeShell.mayLocate()) return;
    // On an iPhone, ask first, and explain the reasons only after a refusal.
    if (wasAsked || !this.platform.is('android')) await this.nativeShell.requestLocationPermission();
    if (!wasAsked && !(await this.nativeShell.mayLocate())) await this.openLocationModal({ waitsForDialogs, isDue });
  }

  private async openLocationModal(wishes: { waitsForDialogs: boolean; isDue: () => boolean }): Promise<void> {
    const { EnableLocationServicesComponent: component } = await import('./enable-location-services.component');
    const texts = { htmlAttributes: { 'aria-label': 'Location services' } };
    const modalOptions = { component, backdropDismiss: false, cssClass: 'dialog', ...texts };
    await new Promise((callbackOnClose) => this.modals.addModal({ modalOptions, ...wishes, callbackOnClose }));
    if (!wishes.isDue()) return new Promise(() => undefined);
    this.prompts.incrementLocationPermissionModalRetryCount();
    await this.nativeShell.requestLocationPermission();
    await this.askForPushMessages();
  }

  /** Asks for permission to send push messages. After the first refusal on Android, offers the phone's settings. */
  private async askForPushMessages(): Promise<void> {
    const state = await this.push.requestPushPermissions();
    if (!this.platform.is('android') || !state?.startsWith('prompt')) return;
    const text =
      "It looks like you've denied notification services already. " +
      'Would you like to open system settings to enable notification services?';
    const question = { title: 'Open In Settings?', text, button: 'Yes', closeButton: 'No' };
    if (await askGuest(this.actions, question)) await this.settings.open('notifications');
  }
}
