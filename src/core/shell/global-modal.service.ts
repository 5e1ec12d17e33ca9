import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import isEqual from 'lodash-es/isEqual';
import { Subject, debounceTime, filter, firstValueFrom } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { pause } from '../util/pause';
import { SECOND } from '../util/within';
import { ModalController } from './modal-controller.adapter';
import { ModalQueueItem } from './modal-queue-item.model';
import { presentUntilClosed } from './present-until-closed';

type ModalItem = Extract<ModalQueueItem, { modalOptions: unknown }>;
type AlertItem = Exclude<ModalQueueItem, ModalItem>;

/** A queue of modals and alerts that opens one at a time. */
@Injectable({ providedIn: 'root' })
export class GlobalModalService {
  /** The first item is open, or about to open. */
  readonly modalQueue: ModalQueueItem[] = [];

  private isModalActive = false;
  private readonly modals = inject(ModalController);
  private readonly actions = inject(AppStateActions);
  private readonly selectors = inject(AppStateSelectors);
  private readonly logger = new Logger('GlobalModalService');
  private readonly updates = new Subject<ModalQueueItem[]>();

  /** Emits the queue after each change. */
  readonly modalsUpdated$ = this.updates.asObservable();

  constructor() {
    this.updates.pipe(takeUntilDestroyed()).subscribe(() => this.openNext());
  }

  /** Resolves when the item is queued, not when it closes. Ignores an item that is already in the queue. */
  async addModal(item: ModalQueueItem): Promise<void> {
    if (this.isModalAlreadyQueued(item)) return;
    this.modalQueue.push(item);
    this.updates.next(this.modalQueue);
  }

  isModalAlreadyQueued(item: ModalQueueItem): boolean {
    return this.modalQueue.some((queued) => isEqual(queued, item));
  }

  /** Closes the top modal, then runs the callback. Rejects if none is open. */
  async dismissModal(callback?: () => unknown): Promise<void> {
    await this.modals.dismiss();
    await callback?.();
  }

  private openNext(): void {
    const item = this.modalQueue[0];
    if (!item || this.isModalActive) return;
    this.isModalActive = true;
    void this.show(item);
  }

  /** Shows an item and removes it from the queue, even after a failure, so that it never blocks the others. */
  private async show(item: ModalQueueItem): Promise<void> {
    try {
      await ('modalOptions' in item ? this.openLocalModal(item) : this.openAlertModal(item));
    } catch (failure) {
      this.logger.error('A queued modal failed', failure);
    }
    this.modalQueue.splice(this.modalQueue.indexOf(item), 1);
    this.isModalActive = false;
    this.updates.next(this.modalQueue);
  }

  private async openLocalModal(item: ModalItem): Promise<void> {
    if (item.delayInSeconds) await pause(item.delayInSeconds * SECOND);
    // Copy the attributes, because Ionic 9 removes those that it has read. The queued item must stay equal to a
    // repeated one.
    const htmlAttributes = { ...item.modalOptions.htmlAttributes };
    const modal = await this.modals.create({ ...item.modalOptions, htmlAttributes });
    const result = await presentUntilClosed(modal, () => {
      this.checkForSsoTermsRedundantModal();
      void this.callOnOpen(item);
    });
    await item.callbackOnClose?.(result);
  }

  private async callOnOpen({ callbackOnOpen }: ModalItem): Promise<void> {
    try {
      await callbackOnOpen?.();
    } catch (failure) {
      this.logger.error('The owner of a queued modal failed when it opened', failure);
    }
  }

  private async openAlertModal(item: AlertItem): Promise<void> {
    await this.waitUntilAlertsClose();
    if ('alert' in item) this.actions.openAlertModal(item.alert);
    else this.actions.openAlertModalWith(...item.alertModalOptions);
    await this.waitUntilAlertsClose();
  }

  /** Waits until no alert is open. The delay is needed because an alert's callback may open another one. */
  private waitUntilAlertsClose(): Promise<unknown> {
    return firstValueFrom(
      this.selectors.openAlert.pipe(
        debounceTime(0),
        filter((open) => !open),
      ),
    );
  }

  /** If two dialogs ask to complete the profile, closes the older one. */
  private checkForSsoTermsRedundantModal(): void {
    const screens = document.querySelectorAll('app-custom-complete-profile');
    if (screens.length === 2) void screens[0].closest('ion-modal')?.dismiss();
  }
}
