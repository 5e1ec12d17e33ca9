import { DestroyRef, inject } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { Logger } from '../util/logger.service';
import { ModalController } from './modal-controller.adapter';
import { OnDemand } from './on-demand.service';
import { presentUntilClosed } from './present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from './responsive-modal-options.model';
import { ScreenLoader } from './screen-loader';
import { Suggestion } from './suggestion';

interface DialogOptions extends Omit<IonicModalOptions, 'component' | 'componentProps' | 'htmlAttributes'> {
  /** The dialog's name for screen readers. */
  label: string;
  /** Inputs of the dialog's component. */
  props?: Record<string, unknown>;
  /** Options that replace those of the dialog, always or only in narrow windows. */
  overrides?: ResponsiveModalOptions;
  /** Whether the dialog opens without a tap, and the guest can do without it. See `Suggestion`. */
  isSuggestion?: boolean;
  /** Called as soon as the dialog is open. */
  opened?: () => void;
  /** Called when the guest has had time to see a suggestion, and hasn't refused it. */
  seen?: () => void;
  /** Called after the guest has closed the dialog by a tap beside it, by Escape or by a phone's back button. */
  tappedBeside?: () => unknown;
}

/**
 * Opens dialogs. Each class that needs one has `private readonly modals = new Modals();`. A dialog's code is loaded on
 * demand. The dialog closes at the latest when its class is destroyed.
 */
export class Modals {
  private readonly controller = inject(ModalController);
  private readonly onDemand = inject(OnDemand);
  private readonly owner = inject(DestroyRef);
  private readonly logger = new Logger('Modals');
  /** The label of the dialog that is opening. */
  private opening?: string;

  /**
   * Returns the dialog's result after it has closed; `undefined` if the guest closes it without one. Also `undefined`
   * if the code can't be loaded, which the guest has already been told, and for the second tap of a double tap, which
   * opens nothing.
   */
  async ask<Answer = unknown>(
    screen: ScreenLoader,
    { isSuggestion, opened, seen, tappedBeside, ...options }: DialogOptions,
  ): Promise<Answer | undefined> {
    if (this.opening === options.label) return undefined;
    this.opening = options.label;
    const suggestion = isSuggestion ? new Suggestion() : undefined;
    const modal = await this.create(screen, options);
    // The guest may have opened another dialog before the suggestion noticed their taps.
    const isUnwanted = suggestion && ((await this.controller.getTop()) || suggestion.isRefused);
    if (!modal || this.owner.destroyed || isUnwanted) {
      this.opening = undefined;
      suggestion?.end();
      modal?.remove();
      return undefined;
    }
    const forget = this.owner.onDestroy(() => void modal.dismiss());
    void suggestion?.open(modal).then((isSeen) => isSeen && seen?.());
    try {
      const { data, role } = await presentUntilClosed(modal, () => {
        this.opening = undefined;
        opened?.();
      });
      if (role === 'backdrop') tappedBeside?.();
      return data as Answer | undefined;
    } finally {
      forget();
    }
  }

  private async create(screen: ScreenLoader, { label, props, overrides, ...own }: DialogOptions) {
    try {
      const component = await this.onDemand.fetch(screen);
      const options = { ...own, component, componentProps: props, htmlAttributes: { 'aria-label': label } };
      return await this.controller.create(resolveModalOptions(options, overrides));
    } catch (failure) {
      this.logger.error(`The dialog "${label}" could not be shown`, failure);
      return undefined;
    }
  }
}
