import type { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';

/** Shows an alert with two buttons and waits for the answer. Closing it in any other way is a no. */
export function askGuest(actions: AppStateActions, question: Partial<AlertModalConfig>): Promise<boolean> {
  return new Promise((callback) =>
    actions.openAlertModal(new AlertModalConfig({ hasCloseButton: true, ...question, callback })),
  );
}
