import { AppStateActions } from '../../core/state/app-state-actions.service';
import { orderingFailure } from '../../core/util/ordering-failure';

/** Says in an alert why a change of the bag or of a list was refused; of several refused lines the first one speaks. */
export function tellFailure(actions: AppStateActions, failure: unknown): void {
  const [first] = [failure].flat();
  actions.openAlertModalWith('Error', orderingFailure(first).message, 'Got It');
}
