import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import type { ModalController as IonicModalController } from '@ionic/angular/modal-controller';
import { onDemand } from '../util/on-demand';
import { MissingCode } from './missing-code.service';

/** Opens modals as Ionic's controller of this name does, but its code comes with the first one, not with the first page. */
@Injectable({ providedIn: 'root' })
export class ModalController {
  private readonly injector = inject(EnvironmentInjector);
  private controller?: IonicModalController;

  async create(options: IonicModalOptions): Promise<HTMLIonModalElement> {
    const controller = await this.load().catch(async (failure) => {
      await this.injector.get(MissingCode).answer();
      throw failure;
    });
    return controller.create(options);
  }

  /** Closes the top modal, or the one with this id. Fails when there is none. */
  async dismiss(data?: unknown, role?: string, id?: string): Promise<boolean> {
    return (await this.load()).dismiss(data, role, id);
  }

  async getTop(): Promise<HTMLIonModalElement | undefined> {
    return this.controller?.getTop();
  }

  /** Also for whoever wants modals to open without a connection later on. */
  async load(): Promise<IonicModalController> {
    if (this.controller) return this.controller;
    const file = await onDemand(() => import('@ionic/angular/modal-controller'));
    return (this.controller ??= runInInjectionContext(this.injector, () => new file.ModalController()));
  }
}
