import { AppState } from '../state/app-state';

/** Whether order and menu are at the restaurant of an address already. */
export function isAt({ selectedLocation: place, basket }: AppState, slug: string): boolean {
  return !!place?.menu && place.slug === slug && basket?.vendorid === place.id;
}
