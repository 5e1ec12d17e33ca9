import { AppState } from '../state/app-state';

/** Whether menu and basket belong to the restaurant with this slug. */
export function hasOrderAt({ selectedLocation: restaurant, basket }: AppState, slug: string): boolean {
  return !!restaurant?.menu && restaurant.slug === slug && basket?.vendorid === restaurant.id;
}
