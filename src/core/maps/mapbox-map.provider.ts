import { BreakpointObserver, Breakpoints } from '@angular/cdk/layout';
import { DOCUMENT, Injectable, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Restaurant } from '../models/restaurant.model';
import { DevicePosition } from '../native/device-position.adapter';
import { GorvelMapProvider, MapCenter, MarkerStyle } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { LocationStateActions } from '../state/location-state-actions.service';
import { LocationStateSelectors } from '../state/location-state-selectors.service';
import { Logger } from '../util/logger.service';
import { pause } from '../util/pause';
import { TemplateService } from '../util/template.service';
import { MapProviderBase } from './map-provider.base';
import { getRadiusOnZoom } from './map-search-radius';
import { LngLat, MapboxLibrary, MapboxMap, MapboxMarker, loadMapboxLibrary } from './mapbox-library';

const PUBLIC_STYLE = 'mapbox://styles/mapbox/streets-v11';
const AFTER_ZOOM = 500;
const AFTER_DRAG = 400;

/** Ids of the elements for the three maps. */
export enum MapboxContainer {
  desktop = 'mapbox',
  mobile = 'mapboxM',
  modal = 'mapboxModal',
}

/** Draws the finder's maps. If the settings allow it, starts a new search when the guest moves a map. */
@Injectable({ providedIn: 'root' })
export class MapboxMapProvider extends MapProviderBase implements GorvelMapProvider {
  private readonly actions = inject(AppStateActions);
  private readonly requests = inject(LocationStateActions);
  private readonly requested = inject(LocationStateSelectors).now;
  private readonly position = inject(DevicePosition);
  private readonly scripts = inject(TemplateService);
  private readonly document = inject(DOCUMENT);
  private readonly zone = inject(NgZone);
  private readonly logger = new Logger('MapboxMapProvider');

  // Each field is named after its element, and set only while the map exists.
  private mapbox?: MapboxMap;
  private mapboxM?: MapboxMap;
  private mapboxModal?: MapboxMap;

  private library?: MapboxLibrary;
  private isMobileWidth = false;
  /** Maps whose next change of zoom starts no search, because they may be moving to a selected restaurant. */
  private readonly onLocationSelectedFly = new Set<MapboxContainer>();

  /** The place that the page shows. */
  private focus?: [lng: number, lat: number, zoom: number];

  private markers: MapboxMarker[] = [];
  private allMarkerIds: number[] = [];
  private selectingMarkerId?: number;

  private readonly geolocationControls = {
    positionOptions: { enableHighAccuracy: true },
    fitBoundsOptions: { maxZoom: 10 },
    trackUserLocation: true,
    showUserHeading: false,
  };
  /** The map's centre after the last zoom or drag. */
  private customLocation?: MapCenter;
  private debounceGetCurrentPos?: ReturnType<typeof setTimeout>;
  private debugMarker?: MapboxMarker;
  /** The final zoom of each moving map, because the current zoom is lower during the movement. */
  private readonly landingZooms = new WeakMap<MapboxMap, number>();
  private unmounts = 0;
  /** The maps of pages that the guest has left. */
  private readonly leftMaps: (MapboxMap | undefined)[] = [];

  constructor() {
    super();
    inject(BreakpointObserver)
      .observe([Breakpoints.Handset, Breakpoints.TabletPortrait])
      .pipe(takeUntilDestroyed())
      .subscribe(({ matches }) => (this.isMobileWidth = matches));
    void clearMapboxCache();
  }

  async initMap(modal = false): Promise<boolean | void> {
    const { unmounts } = this;
    const library = (this.library = await loadMapboxLibrary(this.document, this.scripts));
    const page = this.isMobileWidth ? MapboxContainer.mobile : MapboxContainer.desktop;
    const container = modal && !this.mapboxModal ? MapboxContainer.modal : page;
    // If the page was left meanwhile, don't create a map: nothing would remove it.
    if (unmounts !== this.unmounts || this[container]) return;
    this.runOutsideAngular(() => {
      // An old map would later remove the styles of a new one in the same element.
      this.removeLeftMaps();
      this.createMap(library, container);
    });
    return true;
  }

  unmountMapInstance(modal = false): void {
    this.unmounts++;
    clearTimeout(this.debounceGetCurrentPos);
    if (modal) {
      this.mapboxModal?.remove();
      this.mapboxModal = undefined;
    } else {
      this.removeAllMarkers();
      this.leftMaps.push(this.mapbox, this.mapboxM);
      this.mapbox = this.mapboxM = this.focus = undefined;
      // Show the next page first, because this takes 0.1 seconds on a slow phone.
      void this.runOutsideAngular(() => pause(500).then(() => this.removeLeftMaps()));
    }
    void clearMapboxCache();
  }

  /** Adds markers for the restaurants. Also moves the map; with `enhancedMapFeatures`, only if this was requested. */
  focusMap(center: MapCenter, zoom: number): void {
    this.setLngLat(center);
    this.setZoom(zoom);
    this.focus = [center.lng, center.lat, zoom];
    if (!CoreEnvironment.enhancedMapFeatures || this.requested().requestFlyToLocation) {
      this.requests.requestFlyToLocation(false);
      this.flyToLocation(center.lng, center.lat, zoom);
    }
    for (const location of this.locations) this.initMarkerForLocation(location);
  }

  flyToMyLocation(lng: number, lat: number): void {
    this.flyToLocation(lng, lat);
  }

  openLocationDrawer(location: Restaurant): void {
    void this.requests.scrollLocationToView(location.id);
    if (CoreEnvironment.enhancedMapFeatures?.suppressLocationMarkerEvent) return;
    this.actions.setActiveDrawerLocation(location);
    this.actions.toggleLocationDrawer(true);
  }

  setLocations(locations?: Restaurant[] | null): void {
    this.locations = locations ?? [];
    this.removeAllMarkers();
  }

  setCustomMarkerStyle(style: MarkerStyle): void {
    this.setCustomMarkerStyleProperties(style);
  }

  override removeAllMarkers(): void {
    for (const marker of this.markers) marker.remove();
    this.markers = [];
    this.allMarkerIds = [];
  }

  override initMarkerForLocation(location: Restaurant): void {
    this.runOutsideAngular(() => {
      if (this.mapbox) this.addPin(this.mapbox, location, `${location.id}`);
      if (this.mapboxM) this.addPin(this.mapboxM, location, `mobile-${location.id}`);
      if (this.mapboxModal) {
        const marker = new this.library!.Marker().setLngLat(pointOf(location)).addTo(this.mapboxModal);
        this.applyMarkerStyle(marker.getElement());
      }
    });
  }

  onHoverMarker(id: number): void {
    if (this.canHover(id)) this.setMarkerInteractStyles('select', id);
  }

  onLeaveMarker(id: number): void {
    if (this.canHover(id)) this.setMarkerInteractStyles('unselect', id);
  }

  onSelectedLocationMarker(id: number): void {
    this.selectingMarkerId = id;
    this.onLocationSelectedFly.add(MapboxContainer.desktop).add(MapboxContainer.mobile);
    for (const other of this.allMarkerIds) if (other !== id) this.setMarkerInteractStyles('unselect', other);
    this.setMarkerInteractStyles('select', id);
  }

  private flyToLocation(lng: number, lat: number, zoom?: number): void {
    // Moves the place below the centre. Otherwise a low map would cut off the selected pin, which is drawn above it.
    const offset: [number, number] = [0, this.selectedPinHeight() / 2];
    this.runOutsideAngular(() => {
      for (const map of [this.mapbox, this.mapboxM, this.mapboxModal]) {
        if (!map) continue;
        // The locate-me button may be moving the map, to an unknown zoom. So use the last known one.
        const zoomNow = map.isZooming() ? this.zoom : map.getZoom();
        const landingZoom = zoom || (this.landingZooms.get(map) ?? zoomNow);
        // `flyTo` ends any earlier movement.
        map.flyTo({ center: [lng, lat], offset, zoom: landingZoom, duration: 1000, essential: true });
        this.landingZooms.set(map, landingZoom);
      }
    });
  }

  private createMap(library: MapboxLibrary, container: MapboxContainer): void {
    const { lng, lat } = this.mapCenter;
    const style = CoreEnvironment.mapboxStyleUrl || PUBLIC_STYLE;
    const map = new library.Map({ container, style, zoom: this.zoom, center: [lng, lat] });
    this[container] = map;
    if (container !== MapboxContainer.modal) this.addControls(map, library);
    this.onMapboxContainerChange(map, container);
  }

  private addControls(map: MapboxMap, library: MapboxLibrary): void {
    const features = CoreEnvironment.enhancedMapFeatures ?? {};
    if (features.trackUserLocation) {
      const locateMe = new library.GeolocateControl(this.geolocationControls);
      map.addControl(locateMe, 'top-right');
      map.on('load', () => locateMe.trigger());
      // The control moves the map to the guest. Move it back to the place that the page shows.
      locateMe.once('geolocate', () => this.focus && this.flyToLocation(...this.focus));
    }
    if (features.disablePitch) map.setMaxPitch(0);
    if (features.offsetMapCenter) {
      const { offsetTopPadding: top, offsetRightPadding: right } = features;
      const { offsetBottomPadding: bottom, offsetLeftPadding: left } = features;
      if (features.offsetShowPaddingDebugVisuals) map.showPadding = true;
      if (top || right || bottom || left) {
        map.setPadding({ top: top ?? 0, right: right ?? 0, bottom: bottom ?? 0, left: left ?? 0 });
      }
    }
    map.addControl(new library.NavigationControl());
  }

  private onMapboxContainerChange(map: MapboxMap, container: MapboxContainer): void {
    const features = CoreEnvironment.enhancedMapFeatures;
    const wait = () => clearTimeout(this.debounceGetCurrentPos);
    map.on('load', () => resizeWithContainer(map));
    map.on('moveend', () => this.landingZooms.delete(map));
    map.on('zoomstart', wait);
    map.on('zoomend', () => {
      if (this.onLocationSelectedFly.delete(container)) return;
      this.afterGesture(AFTER_ZOOM, () => this.onZoomed(map));
    });
    if (!features || features.suppressSearchThisArea) return;
    map.on('dragstart', wait);
    map.on('dragend', () =>
      this.afterGesture(AFTER_DRAG, () => {
        void this.printDebugMap(map, centerOf(map));
        this.searchLocationOnCurrentZoom(map);
      }),
    );
  }

  /** Runs `step` when the guest pauses. All maps share one timer. */
  private afterGesture(delay: number, step: () => void): void {
    clearTimeout(this.debounceGetCurrentPos);
    this.debounceGetCurrentPos = setTimeout(step, delay);
  }

  private onZoomed(map: MapboxMap): void {
    this.setZoom(map.getZoom());
    if (CoreEnvironment.enhancedMapFeatures?.suppressSearchThisArea) return;
    this.customLocation = centerOf(map);
    void this.printDebugMap(map, this.customLocation);
    void this.getCurrentPosition(map);
  }

  private async getCurrentPosition(map: MapboxMap): Promise<void> {
    if (!this.position.isAvailable()) return;
    const radius = this.radiusOf(map);
    try {
      const { latitude: lat, longitude: lng } = (await this.position.read()).coords;
      this.search(map, this.customLocation ?? { lat, lng }, radius);
    } catch (failure) {
      if (CoreEnvironment.isMobileApp && this.position.isNative()) this.logger.error('No position', failure);
      else this.searchLocationOnCurrentZoom(map);
    }
  }

  private searchLocationOnCurrentZoom(map: MapboxMap): void {
    setTimeout(() => {
      if (!this.isDrawn(map)) return;
      this.customLocation = centerOf(map);
      this.search(map, this.customLocation, this.radiusOf(map));
    }, AFTER_DRAG);
  }

  /** The facade handles failures. */
  private search(map: MapboxMap, { lat, lng }: MapCenter, radius: number): void {
    if (!this.isDrawn(map)) return;
    void this.zone.run(() => this.actions.getLocations(lat, lng, radius).catch(() => undefined));
  }

  private isDrawn(map: MapboxMap): boolean {
    return [this.mapbox, this.mapboxM, this.mapboxModal].includes(map);
  }

  private radiusOf(map: MapboxMap): number {
    return getRadiusOnZoom(map.getZoom(), this.isMobileWidth);
  }

  /** Shows developers the radius of the last search. */
  private async printDebugMap(map: MapboxMap, center: MapCenter): Promise<void> {
    if (!CoreEnvironment.enhancedMapFeatures?.showSearchRadius) return;
    try {
      const { drawSearchCircle } = await import('./search-circle');
      drawSearchCircle(map, center, this.radiusOf(map));
      this.debugMarker?.remove();
      this.debugMarker = new this.library!.Marker().setLngLat([center.lng, center.lat]).addTo(map);
    } catch (failure) {
      if (!CoreEnvironment.production) this.logger.error('The search circle could not be drawn', failure);
    }
  }

  private selectedPinHeight(): number {
    const { onInteract, height } = this.customMarkerOverride;
    const style = typeof onInteract === 'object' ? onInteract['height'] : height;
    return parseFloat(`${style}`) || 0;
  }

  private removeLeftMaps(): void {
    for (const map of this.leftMaps.splice(0)) map?.remove();
  }

  /** Runs outside Angular's zone. Otherwise each frame of the map would start change detection. */
  private runOutsideAngular<T>(work: () => T): T {
    return this.zone.runOutsideAngular(work);
  }

  private addPin(map: MapboxMap, location: Restaurant, elementId: string): void {
    const element = this.document.createElement('div');
    element.id = elementId;
    element.setAttribute('role', 'img');
    element.setAttribute('aria-label', location.streetaddress);
    // The tip of the pin marks the restaurant, whatever size the pin has.
    const marker = new this.library!.Marker({ element, anchor: 'bottom' }).setLngLat(pointOf(location)).addTo(map);
    this.applyMarkerStyle(element);
    element.addEventListener('click', () => this.zone.run(() => this.openLocationDrawer(location)));
    if (CoreEnvironment.enhancedMapFeatures?.animateMapPinOnInteract && !this.isMobileWidth) {
      element.addEventListener('pointerover', () => this.setMarkerInteractStyles('select', location.id));
      element.addEventListener('pointerout', () => {
        if (this.selectingMarkerId !== location.id) this.setMarkerInteractStyles('unselect', location.id);
      });
    }
    this.markers.push(marker);
    this.allMarkerIds.push(location.id);
  }

  private applyMarkerStyle(element: HTMLElement): void {
    for (const [property, value] of Object.entries(this.customMarkerOverride)) {
      if (typeof value === 'string') Object.assign(element.style, { [property]: value });
    }
    // The picture replaces the library's own pin.
    for (const drawing of element.querySelectorAll('svg')) drawing.style.display = 'none';
  }

  private setMarkerInteractStyles(kind: 'select' | 'unselect', id: number): void {
    const element = this.document.getElementById(this.isMobileWidth ? `mobile-${id}` : `${id}`);
    if (!element) return;
    for (const [property, value] of Object.entries(this.customMarkerOverride['onInteract'] ?? {})) {
      const style = kind === 'select' ? value : (this.customMarkerOverride[property] ?? '');
      Object.assign(element.style, { [property]: style });
    }
  }

  private canHover(id: number): boolean {
    const { isMobileApp, enhancedMapFeatures } = CoreEnvironment;
    const isAnimated = !isMobileApp && !this.isMobileWidth && enhancedMapFeatures?.animateMapPinOnInteract;
    return !!isAnimated && id !== this.selectingMarkerId;
  }
}

const pointOf = ({ longitude, latitude }: Restaurant): LngLat => [longitude, latitude];

function centerOf(map: MapboxMap): MapCenter {
  const { lng, lat } = map.getCenter().wrap();
  return { lng, lat };
}

/**
 * Resizes the map with its container, because the library only watches the window. See
 * https://github.com/mapbox/mapbox-gl-js/pull/9083.
 */
function resizeWithContainer(map: MapboxMap): void {
  const watch = new ResizeObserver(() => map.resize());
  watch.observe(map.getContainer());
  map.on('remove', () => watch.disconnect());
}

/** Deletes the map tiles that the library leaves in the cache. */
async function clearMapboxCache(): Promise<void> {
  try {
    for (const name of await caches.keys()) if (name.includes('mapbox')) await caches.delete(name);
  } catch {
    // Some pages can't use this storage.
  }
}
