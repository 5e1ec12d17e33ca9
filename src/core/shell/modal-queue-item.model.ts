import type { ModalOptions as IonicModalOptions } from '@ionic/angular';
import type { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';

export interface ModalResult<T = unknown> {
  data?: T;
  role?: string;
}

interface ModalItem {
  modalOptions: IonicModalOptions;
  /** How long to wait before the modal opens. */
  delayInSeconds?: number;
  /** Whether to wait until no other dialog, alert or menu is open. */
  waitsForDialogs?: boolean;
  /** Whether the modal is still wanted when it can open. If not, it counts as closed. */
  isDue?: () => boolean;
  callbackOnOpen?: () => unknown;
  /** The next item waits for the result. */
  callbackOnClose?: (result: ModalResult) => unknown;
}

interface AlertItem {
  alert: AlertModalConfig;
}

/** An alert with a list of arguments instead of options. */
interface AlertItemInOrder {
  /** The arguments of `openAlertModalWith`. */
  alertModalOptions: Parameters<AppStateActions['openAlertModalWith']>;
}

/** One entry of the modal queue: a modal or an alert. */
export type ModalQueueItem = ModalItem | AlertItem | AlertItemInOrder;
