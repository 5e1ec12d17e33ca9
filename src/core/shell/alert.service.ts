import { Injectable, Type, inject } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Logger } from '../util/logger.service';
import { onDemand } from '../util/on-demand';
import { giveAnswer } from './alert-answer';
import type { AlertModalBase } from './alert-modal.base';
import { BRAND_SCREENS } from './brand-screens';
import { ModalController } from './modal-controller.adapter';
import { ModalResult } from './modal-queue-item.model';
import { presentUntilClosed } from './present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from './responsive-modal-options.model';
import { ScreenLoader, screenIn } from './screen-loader';

/** Shows an alert as a dialog of the app's own, and gives its owner one answer once it has closed. */
@Injectable({ providedIn: 'root' })
export class AlertService {
  private readonly modals = inject(ModalController);
  private readonly actions = inject(AppStateActions);
  private readonly screen = inject(BRAND_SCREENS).alert ?? plainAlert;
  private readonly logger = new Logger('AlertService');

  /**
   * Fetches all that an alert needs. Many alerts tell of a lost connection, and then it would be too late. It fails in silence
   * for the same reason: the guest can't be told by an alert that alerts don't work.
   */
  async load(): Promise<Type<unknown>> {
    const [screen] = await Promise.all([onDemand(this.screen), this.modals.load()]);
    return screenIn(screen);
  }

  /** Tells in words how the alert closed, or null when it could not be shown. */
  async constructIonModal(
    config: AlertModalConfig,
    component?: Type<AlertModalBase>,
    options?: ResponsiveModalOptions,
  ): Promise<string | null> {
    const result = await this.show(config, component, options);
    // Only now may the next alert open, perhaps from within the callback.
    if (result?.role === 'confirm') this.actions.confirmAlert();
    if (result?.role === 'cancel') this.actions.discardAlert();
    this.actions.closeAlertModal();
    giveAnswer(config, result?.role === 'confirm');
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
    // An alert that must stay still closes by its own two buttons.
    canDismiss: (config.canDismiss ?? true) ? true : async (_, role) => role === 'confirm' || role === 'cancel',
    htmlAttributes: { 'aria-label': config.title || 'Alert' },
  };
}

function wording({ data, role }: ModalResult): string {
  if (data) return `Closed with: ${data}`;
  if (role === 'escape') return 'Dismissed by pressing ESC';
  return role === 'backdrop' ? 'Dismissed by clicking on a backdrop' : `Dismissed with: ${role ?? ''}`;
}
