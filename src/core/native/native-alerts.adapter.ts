import { Injectable, Injector, inject } from '@angular/core';
import type { AlertController } from '@ionic/angular/alert-controller';

type AlertOptions = NonNullable<Parameters<AlertController['create']>[0]>;

/** Alerts in the phone's style. Their code is loaded on demand. */
@Injectable({ providedIn: 'root' })
export class NativeAlerts {
  private readonly injector = inject(Injector);
  private controller?: AlertController;

  async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    return (await this.load()).create(options);
  }

  /** Call this early so that alerts open without a connection. */
  async load(): Promise<AlertController> {
    if (this.controller) return this.controller;
    const { AlertController } = await import('@ionic/angular/alert-controller');
    return (this.controller = this.injector.get(AlertController));
  }

  /** Closes the top alert. Rejects if none is open. */
  async dismiss(data?: unknown, role?: string): Promise<boolean> {
    if (!this.controller) throw new Error('No alert is open.');
    return this.controller.dismiss(data, role);
  }
}
