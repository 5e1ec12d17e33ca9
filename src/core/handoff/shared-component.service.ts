import { Injectable, Type, inject } from '@angular/core';
import { ModalController } from '../shell/modal-controller.adapter';
import { presentUntilClosed } from '../shell/present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from '../shell/responsive-modal-options.model';
import { Logger } from '../util/logger.service';
import type { ModeSelectionBase, ModeSelectionStep } from './mode-selection.base';

/** Asks the guest how and when the food shall be handed over. */
@Injectable({ providedIn: 'root' })
export class SharedComponentService {
  private readonly modals = inject(ModalController);
  private readonly logger = new Logger('SharedComponentService');

  /**
   * Answers once the guest has confirmed and the modal is gone; fails with null when it closes in any other way. The
   * default screen draws nothing: a brand passes its own.
   */
  async showTimeModeSelection(
    currentMode: ModeSelectionStep | null = 'time',
    beginOrderFlow = false,
    errMessage: string | null = null,
    component?: Type<ModeSelectionBase> | null,
    modalOptions?: ResponsiveModalOptions,
  ): Promise<true> {
    const answer = await this.open(
      component ?? (await defaultScreen()),
      { errMessage, currentMode: currentMode ?? 'time', beginOrderFlow },
      modalOptions,
    );
    if (!answer) throw null;
    return true;
  }

  private async open(
    component: Type<ModeSelectionBase>,
    componentProps: { currentMode: ModeSelectionStep } & Record<string, unknown>,
    wishes?: ResponsiveModalOptions,
  ): Promise<unknown> {
    const label = componentProps.currentMode === 'time' ? 'Select Order Time' : 'To Pick Up Your Order?';
    const own = { component, componentProps, cssClass: 'sheet time-modal', htmlAttributes: { 'aria-label': label } };
    try {
      const modal = await this.modals.create(resolveModalOptions(own, wishes));
      return (await presentUntilClosed(modal)).data;
    } catch (failure) {
      this.logger.error('ok there is an err down here ', failure);
      throw failure;
    }
  }
}

async function defaultScreen(): Promise<Type<ModeSelectionBase>> {
  return (await import('./core-mode-selection.component')).CoreModeSelectionComponent;
}
