import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { orderingFailure } from '../../core/util/ordering-failure';

/** Says in an alert why a change of the bag or of a list was refused. */
export function tellFailure(actions: AppStateActions, failure: unknown): void {
  actions.openAlertModalWith('Error', orderingFailure(failure).message, 'Got It');
}
