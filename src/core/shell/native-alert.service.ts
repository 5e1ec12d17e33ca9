import { Injectable, inject } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { NativeAlerts } from '../native/native-alerts.adapter';
import { Logger } from '../util/logger.service';
import { callCallback } from './alert-answer';
import { ignoreEarlyTaps } from './early-taps';
import { presentUntilClosed } from './present-until-closed';

/** Shows a native alert, and calls its callback once after it has closed. */
@Injectable({ providedIn: 'root' })
export class NativeAlertService {
  private readonly alerts = inject(NativeAlerts);
  private readonly actions = inject(AppStateActions);
  private readonly text = texts();
  private readonly logger = new Logger('NativeAlertService');

  /** Returns a text that says how the alert was closed; `null` if it couldn't be shown. */
  async open(config: AlertModalConfig): Promise<string | null> {
    const role = await this.show(config);
    const pressed = role === 'confirm' ? true : role === 'cancel' ? false : null;
    // With `cancelTriggersCallback`, the cancel button confirms.
    const confirmed = pressed !== null && pressed !== !!config.cancelTriggersCallback;
    if (confirmed) this.actions.confirmAlert();
    this.actions.closeAlertModal();
    callCallback(config, confirmed);
    return role === null ? null : `Closed with: ${confirmed || (pressed ?? '')}`;
  }

  private async show(config: AlertModalConfig): Promise<string | null> {
    const button = (text: string | null | undefined, role: string): AlertButton => ({
      text: text ? this.text(text) : '',
      role,
      cssClass: role === 'cancel' ? 'secondary' : undefined,
    });
    const buttons = [button(config.button, 'confirm')];
    if (config.hasCloseButton) buttons.unshift(button(config.closeButton, 'cancel'));
    try {
      const alert = await this.alerts.create({
        header: config.title ?? '',
        message: String(config.description?.[0] ?? ''),
        backdropDismiss: config.backdropDismiss ?? true,
        buttons,
        htmlAttributes: config.isQuestion ? { 'data-final': '' } : undefined,
      });
      if (!config.isAsked) void ignoreEarlyTaps(alert);
      return (await presentUntilClosed(alert)).role ?? '';
    } catch (failure) {
      this.logger.error('The alert could not be shown', failure);
      // Without a connection, the code for alerts may be missing. Use the browser's alert instead.
      window.alert([config.title, config.description?.[0]].filter(Boolean).join('\n\n'));
      return null;
    }
  }
}
