import { InjectionToken, Type } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';

export interface MapCenter {
  lat: number;
  lng: number;
}

/** The centre of a map that has nothing to show. */
export const MIDDLE_OF_THE_COUNTRY: MapCenter = { lat: 39.8283, lng: -98.5795 };
export const FIRST_ZOOM = 10;

/** CSS properties of a marker in camel case. `onInteract` has those for a hovered or selected marker. */
export type MarkerStyle = Partial<Record<string, string | Record<string, string>>>;

/** Draws the finder's map. Pages use it only through `MapProviderService`. */
export interface GorvelMapProvider {
  initMap(modal?: boolean): Promise<boolean | void>;
  unmountMapInstance(modal?: boolean): void;
  focusMap(center: MapCenter, zoom: number): void;
  setLocations(locations?: Restaurant[] | null): void;
  openLocationDrawer(location: Restaurant): void;
  setCustomMarkerStyle(style: MarkerStyle): void;
  flyToMyLocation(lng: number, lat: number): void;
  removeAllMarkers(): void;
  onHoverMarker(id: number): void;
  onLeaveMarker(id: number): void;
  onSelectedLocationMarker(id: number): void;
  initMarkerForLocation(location: Restaurant): void;
  getZoom(): number;
  setZoom(zoom: number): void;
}

/** Loads the class of the map provider when the first map is needed. */
export const GorvelMapProvider = new InjectionToken<() => Promise<Type<GorvelMapProvider>>>('GorvelMapProvider');
