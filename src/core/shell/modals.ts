import { DestroyRef, inject } from '@angular/core';
import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import { Logger } from '../util/logger.service';
import { ModalController } from './modal-controller.adapter';
import { OnDemand } from './on-demand.service';
import { presentUntilClosed } from './present-until-closed';
import { ResponsiveModalOptions, resolveModalOptions } from './responsive-modal-options.model';
import { ScreenLoader } from './screen-loader';

interface DialogOptions extends Omit<IonicModalOptions, 'component' | 'componentProps' | 'htmlAttributes'> {
  /** Tells a screen reader what the dialog is about. */
  label: string;
  /** Inputs of the dialog's component. */
  props?: Record<string, unknown>;
  /** What the caller wants otherwise, always or on narrow windows. */
  overrides?: ResponsiveModalOptions;
  /** Runs as soon as the dialog stands there. */
  opened?: () => void;
  /** Runs when the guest has closed the dialog with a tap beside it. */
  tappedBeside?: () => unknown;
}

/**
 * The one way to open a dialog: `private readonly modals = new Modals();` in whatever opens it. Its code comes with the first
 * use, and the dialog goes at the latest when its owner goes.
 */
export class Modals {
  private readonly controller = inject(ModalController);
  private readonly onDemand = inject(OnDemand);
  private readonly owner = inject(DestroyRef);
  private readonly logger = new Logger('Modals');
  /** The label of the dialog that is opening. */
  private opening?: string;

  /**
   * What the dialog was closed with, once it is gone from the page; nothing when it was closed without an answer. A dialog that
   * can't be fetched has no answer either: the guest has been told of the lost connection, so that no caller needs to. Nor has the
   * second one of a double click, for which nothing opens.
   */
  async ask<Answer = unknown>(
    screen: ScreenLoader,
    { opened, tappedBeside, ...options }: DialogOptions,
  ): Promise<Answer | undefined> {
    if (this.opening === options.label) return undefined;
    this.opening = options.label;
    const modal = await this.create(screen, options);
    if (!modal || this.owner.destroyed) {
      this.opening = undefined;
      modal?.remove();
      return undefined;
    }
    const forget = this.owner.onDestroy(() => void modal.dismiss());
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
