import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import type { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';

/** How a modal was closed. */
export interface ModalResult<T = unknown> {
  data?: T;
  role?: string;
}

interface ModalItem {
  modalOptions: IonicModalOptions;
  /** Waits this long after its turn has come. */
  delayInSeconds?: number;
  callbackOnOpen?: () => unknown;
  /** The next item waits for it. */
  callbackOnClose?: (result: ModalResult) => unknown;
}

interface AlertItem {
  alert: AlertModalConfig;
}

/** An alert for callers that name none of its options. */
interface AlertItemInOrder {
  /** What `openAlertModalWith` takes, in its order. */
  alertModalOptions: Parameters<AppStateActions['openAlertModalWith']>;
}

/** One entry of the modal queue: a modal or an alert. */
export type ModalQueueItem = ModalItem | AlertItem | AlertItemInOrder;
