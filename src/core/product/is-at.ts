import { AppState } from '../state/app-state';

/** Whether order and menu are at the restaurant of an address already. */
export function isAt({ selectedLocation: restaurant, basket }: AppState, slug: string): boolean {
  return !!restaurant?.menu && restaurant.slug === slug && basket?.vendorid === restaurant.id;
}
