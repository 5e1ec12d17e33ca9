import { AppStateActions } from './app-state-actions.service';

/** Brings what a member has kept into the store. Pages show what has come; without an answer, what was there. */
export function loadMemberLists(actions: AppStateActions): void {
  const lists = [actions.getUserFavoriteLocations(), actions.getUserAddresses(), actions.getRecentOrders()];
  for (const list of lists) list.catch(() => undefined);
}
