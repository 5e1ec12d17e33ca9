import { Injectable, Type, inject } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Logger } from '../util/logger.service';
import { callCallback } from './alert-answer';
import type { AlertModalBase } from './alert-modal.base';
import { BRAND_SCREENS } from './brand-screens';
import { ignoreEarlyTaps } from './early-taps';
import { ModalController } from './modal-controller.adapter';
import { ModalResult } from './modal-queue-item.model';
import { presentUntilClosed } from './present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from './responsive-modal-options.model';
import { ScreenLoader } from './screen-loader';

/** Shows an alert as a dialog, and calls its callback once after it has closed. */
@Injectable({ providedIn: 'root' })
export class AlertService {
  private readonly modals = inject(ModalController);
  private readonly actions = inject(AppStateActions);
  private readonly screen = inject(BRAND_SCREENS).alert ?? plainAlert;
  private readonly logger = new Logger('AlertService');

  /**
   * Loads the code for alerts. Call it early, because many alerts report a lost connection. Don't report a failure
   * here, because that would need an alert, too.
   */
  async load(): Promise<Type<unknown>> {
    const [screen] = await Promise.all([this.screen(), this.modals.load()]);
    return screen;
  }

  /** Returns a text that says how the alert was closed; `null` if it couldn't be shown. */
  async constructIonModal(
    config: AlertModalConfig,
    component?: Type<AlertModalBase>,
    options?: ResponsiveModalOptions,
  ): Promise<string | null> {
    const result = await this.show(config, component, options);
    // The dialog has closed, so the next alert can open now, even in the callback.
    if (result?.role === 'confirm') this.actions.confirmAlert();
    if (result?.role === 'cancel') this.actions.discardAlert();
    this.actions.closeAlertModal();
    callCallback(config, result?.role === 'confirm');
    return result && wording(result);
  }

  private async show(
    config: AlertModalConfig,
    component?: Type<AlertModalBase>,
    options?: ResponsiveModalOptions,
  ): Promise<ModalResult | null> {
    try {
      const own = alertOptions(config, component ?? (await this.load()));
      const modal = await this.modals.create(resolveModalOptions(own, options));
      if (!config.isAsked) void ignoreEarlyTaps(modal);
      return await presentUntilClosed(modal);
    } catch (failure) {
      this.logger.error('The alert could not be shown', failure);
      return null;
    }
  }
}

const plainAlert: ScreenLoader = () => import('./alert.component').then((file) => file.AlertComponent);

function alertOptions(config: AlertModalConfig, component: Type<unknown>): IonicModalOptions {
  return {
    component,
    componentProps: { content: config },
    id: 'alertModal',
    cssClass: config.cssClass || 'global-alert',
    backdropDismiss: config.backdropDismiss ?? true,
    // An alert with `canDismiss: false` closes only with the role of one of its two buttons.
    canDismiss: (config.canDismiss ?? true) ? true : async (_, role) => role === 'confirm' || role === 'cancel',
    htmlAttributes: { 'aria-label': config.title || 'Alert', ...(config.isQuestion && { 'data-final': '' }) },
  };
}

function wording({ data, role }: ModalResult): string {
  if (data) return `Closed with: ${data}`;
  if (role === 'escape') return 'Dismissed by pressing ESC';
  return role === 'backdrop' ? 'Dismissed by clicking on a backdrop' : `Dismissed with: ${role ?? ''}`;
}
