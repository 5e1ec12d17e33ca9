import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import type { ModalController as IonicModalController } from '@ionic/angular/modal-controller';
import { OnDemand } from './on-demand.service';

/** Opens modals like Ionic's controller of the same name, but loads its code on demand. */
@Injectable({ providedIn: 'root' })
export class ModalController {
  private readonly injector = inject(EnvironmentInjector);
  private readonly onDemand = inject(OnDemand);
  private controller?: IonicModalController;

  async create(options: IonicModalOptions): Promise<HTMLIonModalElement> {
    const controller = await this.onDemand.fetch(() => this.load());
    return controller.create(options);
  }

  /** Closes the top modal, or the one with this id. Rejects if there is none. */
  async dismiss(data?: unknown, role?: string, id?: string): Promise<boolean> {
    return (await this.load()).dismiss(data, role, id);
  }

  async getTop(): Promise<HTMLIonModalElement | undefined> {
    return this.controller?.getTop();
  }

  /** Loads the code for modals. Call this early if modals must open without a connection. */
  async load(): Promise<IonicModalController> {
    if (this.controller) return this.controller;
    const file = await import('@ionic/angular/modal-controller');
    return (this.controller ??= runInInjectionContext(this.injector, () => new file.ModalController()));
  }
}
