import type { ModalOptions } from '@ionic/angular';
import type { AppStateActions } from '../facade/app-state-actions.service';

/** How a modal was closed. */
export interface ModalResult<T = unknown> {
  data?: T;
  role?: string;
}

interface ModalItem {
  modalOptions: ModalOptions;
  /** Waits this long after its turn has come. */
  delayInSeconds?: number;
  callbackOnOpen?: () => unknown;
  /** The next item waits for it. */
  callbackOnClose?: (result: ModalResult) => unknown;
}

interface AlertItem {
  /** What `openAlertModalWith` takes, in its order. */
  alertModalOptions: Parameters<AppStateActions['openAlertModalWith']>;
}

/** One entry of the modal queue: a modal or an alert. */
export type ModalQueueItem = ModalItem | AlertItem;
