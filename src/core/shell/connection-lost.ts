/*
 * Opens the app's alert with a fixed message that the connection is missing.
 */
import { AppStateActions } from '../facade/app-state-actions.service';

export function tellConnectionLost(actions: AppStateActions): void {
  actions.openAlertModalWith(
    'No Internet Connection',
    'There is no internet connection to connect to the app. Turn on wifi and try again.',
  );
}
