import { AlertModalConfig } from '../models/alert-modal-config.model';
import { isAnsweringGuest } from '../util/guest-event';
import { orderingFailure } from '../util/ordering-failure';
import { isHandled } from '../util/handled-failure';
import type { AppStateActions } from './app-state-actions.service';

type Alerts = Pick<AppStateActions, 'openAlertModal'>;

/** The texts and options of an alert. */
export interface Question extends Partial<Omit<AlertModalConfig, 'description' | 'callback' | 'initialize'>> {
  text?: string | string[] | null;
}

export interface Notice extends Question {
  /** The failure to report. `text` replaces its message. */
  failure?: unknown;
}

export const CONNECTION_LOST: Notice = {
  title: 'No Internet Connection',
  text: 'There is no internet connection to connect to the app. Turn on wifi and try again.',
};

/**
 * Shows an alert, usually with two buttons, unless another one is open. Resolves to `true` only if the guest taps the
 * main button. Ignores a second tap at the same place until the guest can have read the question. Otherwise one on "-"
 * could remove the item, or close the question unread.
 */
export function askGuest(actions: Alerts, question: Question): Promise<boolean> {
  return open(actions, { hasCloseButton: true, isQuestion: !question.hasFormField, ...question });
}

/**
 * Shows an alert, usually with one button, unless another one is open. Resolves when it has closed. On phone and kiosk,
 * it has the brand's style, unless `ionAlert` is set. Ignores failures that `markAsHandled` has marked.
 */
export function tellGuest(actions: Alerts, { failure, ...notice }: Notice): Promise<boolean> {
  if (isHandled(failure)) return Promise.resolve(false);
  const words: Question =
    failure === undefined
      ? { title: 'Alert', button: 'OK' }
      : { title: 'Error', text: orderingFailure(failure).message, isPlainText: true, button: 'Got It' };
  return open(actions, { ionAlert: false, ...words, ...notice });
}

function open(actions: Alerts, { text, ...words }: Question): Promise<boolean> {
  const description = [text ?? []].flat();
  return new Promise((callback) =>
    actions.openAlertModal(new AlertModalConfig({ isAsked: isAnsweringGuest(), ...words, description, callback })),
  );
}
