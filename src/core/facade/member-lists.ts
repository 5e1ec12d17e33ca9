import { AppStateActions } from './app-state-actions.service';

/** Loads the member's favourite restaurants, addresses and orders. After a failure, pages show the earlier lists. */
export function loadMemberLists(actions: AppStateActions): void {
  const lists = [actions.getUserFavoriteLocations(), actions.getUserAddresses(), actions.getRecentOrders()];
  for (const list of lists) list.catch(() => undefined);
}
