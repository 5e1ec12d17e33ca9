import { CoreEnvironment } from '../settings/core-environment';
import type { TemplateService } from '../util/template.service';
import { loadOutsideLibrary } from './outside-library';

/** The parts of the map library that the app uses. The library itself is a script, loaded with the first map. */
export interface MapboxLibrary {
  accessToken: string;
  Map: new (options: { container: string; style: string; zoom: number; center: LngLat }) => MapboxMap;
  Marker: new (options?: { element?: HTMLElement; anchor?: 'bottom' }) => MapboxMarker;
  GeolocateControl: new (options: object) => MapboxControl & {
    trigger(): boolean;
    once(event: 'geolocate', listener: () => void): unknown;
  };
  NavigationControl: new () => MapboxControl;
}

export type LngLat = [lng: number, lat: number];

export type MapboxControl = object;

export interface MapboxMap {
  /** Whether to show the padding, for debugging. */
  showPadding: boolean;
  on(
    event: 'load' | 'zoomstart' | 'zoomend' | 'dragstart' | 'dragend' | 'moveend' | 'remove',
    listener: () => void,
  ): unknown;
  getZoom(): number;
  isZooming(): boolean;
  getCenter(): { wrap(): { lng: number; lat: number } };
  getContainer(): HTMLElement;
  resize(): unknown;
  remove(): void;
  flyTo(flight: {
    center: LngLat;
    offset: [right: number, down: number];
    zoom: number;
    duration: number;
    essential: boolean;
  }): unknown;
  setMaxPitch(degrees: number): unknown;
  setPadding(padding: { top: number; right: number; bottom: number; left: number }): unknown;
  addControl(control: MapboxControl, position?: 'top-right'): unknown;
  addSource(id: string, source: object): unknown;
  removeSource(id: string): unknown;
  addLayer(layer: object): unknown;
  getLayer(id: string): unknown;
  removeLayer(id: string): unknown;
}

export interface MapboxMarker {
  getElement(): HTMLElement;
  setLngLat(point: LngLat): MapboxMarker;
  addTo(map: MapboxMap): MapboxMarker;
  remove(): unknown;
}

const CONTENT_NETWORK = 'https://api.mapbox.com/mapbox-gl-js/v2.7.0/mapbox-gl';

export async function loadMapboxLibrary(document: Document, scripts: TemplateService): Promise<MapboxLibrary> {
  const { mapboxVersionUrlCss, mapboxVersionUrlJs, mapboxAccessToken } = CoreEnvironment;
  if (!mapboxAccessToken) throw new Error('This app has no key for a map.');
  if (!document.getElementById('mapboxStyles')) {
    const href = mapboxVersionUrlCss || `${CONTENT_NETWORK}.css`;
    const link = Object.assign(document.createElement('link'), { id: 'mapboxStyles', rel: 'stylesheet', href });
    link.onerror = () => link.remove(); // so that the next map loads the styles again
    document.head.append(link);
  }
  const address = mapboxVersionUrlJs || `${CONTENT_NETWORK}.js`;
  const library = await loadOutsideLibrary<MapboxLibrary>(scripts, address, 'mapboxgl');
  library.accessToken = mapboxAccessToken;
  return library;
}
