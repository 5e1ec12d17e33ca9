import { Injectable, Injector, inject } from '@angular/core';
import type { AlertController } from '@ionic/angular/alert-controller';
import { onDemand } from '../util/on-demand';

type AlertOptions = NonNullable<Parameters<AlertController['create']>[0]>;

/** Alerts in the phone's own style. Their code comes with the first one, for a visit to the web site rarely sees any. */
@Injectable({ providedIn: 'root' })
export class NativeAlerts {
  private readonly injector = inject(Injector);
  private controller?: AlertController;

  async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    return (await this.load()).create(options);
  }

  /** Also for whoever wants alerts to open without a connection later on. */
  async load(): Promise<AlertController> {
    if (this.controller) return this.controller;
    const { AlertController } = await onDemand(() => import('@ionic/angular/alert-controller'));
    return (this.controller = this.injector.get(AlertController));
  }

  /** Closes the top one. Fails when none is open. */
  async dismiss(data?: unknown, role?: string): Promise<boolean> {
    if (!this.controller) throw new Error('No alert is open.');
    return this.controller.dismiss(data, role);
  }
}
