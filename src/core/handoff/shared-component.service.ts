import { Injectable, Type, inject } from '@angular/core';
import { BRAND_SCREENS } from '../shell/brand-screens';
import { Modals } from '../shell/modals';
import { ResponsiveModalOptions } from '../shell/responsive-modal-options.model';
import type { ModeSelectionBase, ModeSelectionStep } from './mode-selection.base';

const plainScreen = () => import('./core-mode-selection.component').then((file) => file.CoreModeSelectionComponent);

/** Asks the guest for the hand-off or the time. */
@Injectable({ providedIn: 'root' })
export class SharedComponentService {
  private readonly modals = new Modals();
  private readonly brandScreen = inject(BRAND_SCREENS).orderTime;

  /**
   * Resolves after the guest has confirmed and the dialog is closed. Rejects with `null` if the dialog closes
   * otherwise. `component` replaces the brand's dialog.
   */
  async showTimeModeSelection(
    currentMode: ModeSelectionStep | null = 'time',
    beginOrderFlow = false,
    errMessage: string | null = null,
    component?: Type<ModeSelectionBase> | null,
    modalOptions?: ResponsiveModalOptions,
  ): Promise<true> {
    const step = currentMode ?? 'time';
    const screen = component ? async () => component : (this.brandScreen ?? plainScreen);
    const answer = await this.modals.ask<boolean>(screen, {
      label: step === 'time' ? 'Select Order Time' : 'To Pick Up Your Order?',
      props: { currentMode: step, beginOrderFlow, errMessage },
      cssClass: 'sheet time-modal',
      overrides: modalOptions,
    });
    if (!answer) throw null;
    return true;
  }
}
