import { AlertModalConfig } from '../models/alert-modal-config.model';
import { orderingFailure } from '../util/ordering-failure';
import { isStrangers } from '../util/strangers-failure';
import type { AppStateActions } from './app-state-actions.service';

type Alerts = Pick<AppStateActions, 'openAlertModal'>;

/** The words of an alert, and whatever else is special about it. */
export interface Question extends Partial<Omit<AlertModalConfig, 'description' | 'callback' | 'initialize'>> {
  text?: string | string[] | null;
}

export interface Notice extends Question {
  /** What went wrong: the alert says it in the platform's words, unless it has a text of its own. */
  failure?: unknown;
}

export const CONNECTION_LOST: Notice = {
  title: 'No Internet Connection',
  text: 'There is no internet connection to connect to the app. Turn on wifi and try again.',
};

/** Shows an alert with two buttons and waits for the answer. Closing it in any other way is a no. */
export function askGuest(actions: Alerts, question: Question): Promise<boolean> {
  return open(actions, { hasCloseButton: true, ...question });
}

/**
 * Shows an alert with one button, and is done when it has closed. It wears the brand's dress on phones too, unless `ionAlert`
 * asks for the phone's own. Nobody is told what went wrong for a member who has left.
 */
export function tellGuest(actions: Alerts, { failure, ...notice }: Notice): Promise<boolean> {
  if (isStrangers(failure)) return Promise.resolve(false);
  const words: Question =
    failure === undefined
      ? { title: 'Alert', button: 'OK' }
      : { title: 'Error', text: orderingFailure(failure).message, isPlainText: true, button: 'Got It' };
  return open(actions, { ionAlert: false, ...words, ...notice });
}

function open(actions: Alerts, { text, ...words }: Question): Promise<boolean> {
  return new Promise((callback) =>
    actions.openAlertModal(new AlertModalConfig({ ...words, description: [text ?? []].flat(), callback })),
  );
}
