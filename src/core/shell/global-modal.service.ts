import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import isEqual from 'lodash-es/isEqual';
import { Observable, Subject, combineLatest, debounceTime, filter, firstValueFrom } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { LocalAppStateSelectors } from '../state/local-app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { pause } from '../util/pause';
import { SECOND } from '../util/within';
import { ignoreEarlyTaps } from './early-taps';
import { ModalController } from './modal-controller.adapter';
import { ModalQueueItem, ModalResult } from './modal-queue-item.model';
import { presentUntilClosed } from './present-until-closed';

type ModalItem = Extract<ModalQueueItem, { modalOptions: unknown }>;
type AlertItem = Exclude<ModalQueueItem, ModalItem>;

/**
 * A queue of modals and alerts that opens one at a time. Use it for dialogs that open without a tap of the guest, with
 * `waitsForDialogs`, and for those that must stay open if the element that opened them is removed.
 */
@Injectable({ providedIn: 'root' })
export class GlobalModalService {
  /** The first item is open, or about to open. */
  readonly modalQueue: ModalQueueItem[] = [];

  private isModalActive = false;
  /** Whether the first item waits until all other dialogs are closed. */
  private isWaiting = false;
  private readonly modals = inject(ModalController);
  private readonly actions = inject(AppStateActions);
  private readonly isAlertOpen = inject(AppStateSelectors).openAlert;
  private readonly isMenuOpen = inject(LocalAppStateSelectors).navFlyoutOpen;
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
    // The modal may belong to the dialog for which the first item waits.
    if (this.isWaiting && 'modalOptions' in item && !item.waitsForDialogs) {
      this.openLocalModal(item).catch((failure) => this.logger.error('A modal failed', failure));
      return;
    }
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
    if (item.waitsForDialogs) await this.waitForOthers();
    const isDue = item.isDue?.() ?? true;
    const result = isDue ? await this.present(item) : {};
    await item.callbackOnClose?.(result);
  }

  private async present(item: ModalItem): Promise<ModalResult> {
    // Copy the attributes, because Ionic 9 removes those that it has read. The queued item must stay equal to a
    // repeated one.
    const htmlAttributes = { ...item.modalOptions.htmlAttributes };
    const modal = await this.modals.create({ ...item.modalOptions, htmlAttributes });
    if (item.waitsForDialogs) void ignoreEarlyTaps(modal);
    return presentUntilClosed(modal, () => {
      this.checkForSsoTermsRedundantModal();
      void this.callOnOpen(item);
    });
  }

  private async callOnOpen({ callbackOnOpen }: ModalItem): Promise<void> {
    try {
      await callbackOnOpen?.();
    } catch (failure) {
      this.logger.error('The owner of a queued modal failed when it opened', failure);
    }
  }

  private async openAlertModal(item: AlertItem): Promise<void> {
    await untilClosed(this.isAlertOpen);
    if ('alert' in item) this.actions.openAlertModal(item.alert);
    else this.actions.openAlertModalWith(...item.alertModalOptions);
    await untilClosed(this.isAlertOpen);
  }

  /** Waits until no alert, dialog or menu is open. */
  private async waitForOthers(): Promise<void> {
    this.isWaiting = true;
    try {
      let dialog: HTMLIonModalElement | undefined;
      do {
        await dialog?.onDidDismiss();
        await untilClosed(this.isAlertOpen, this.isMenuOpen);
        dialog = await this.modals.getTop();
      } while (dialog);
    } finally {
      this.isWaiting = false;
    }
  }

  /** If two dialogs ask to complete the profile, closes the older one. */
  private checkForSsoTermsRedundantModal(): void {
    const screens = document.querySelectorAll('app-custom-complete-profile');
    if (screens.length === 2) void screens[0].closest('ion-modal')?.dismiss();
  }
}

/** The delay is needed because the callback of an alert may open another one. */
function untilClosed(...areOpen: Observable<boolean | undefined>[]): Promise<unknown> {
  return firstValueFrom(
    combineLatest(areOpen).pipe(
      debounceTime(0),
      filter((list) => !list.includes(true)),
    ),
  );
}
