import { Location } from '@angular/common';
import { DestroyRef, Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { ModalController } from '../../core/shell/modal-controller.adapter';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';

/** Makes a phone's back button open the previous page. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly history = inject(Location);
  private readonly modals = inject(ModalController);
  private readonly state = inject(AppStateSelectors).now;
  private readonly destroyRef = inject(DestroyRef);

  start(): void {
    const button = this.platform.backButton.subscribeWithPriority(10, async () => {
      if (this.router.url !== '/' && !(await this.hasOpenDialog())) this.history.back();
    });
    this.destroyRef.onDestroy(() => button.unsubscribe());
  }

  /** Whether a dialog or alert is open. Ionic itself closes those that a tap beside them would close. */
  private async hasOpenDialog(): Promise<boolean> {
    return !!this.state().openAlert || !!(await this.modals.getTop());
  }
}
