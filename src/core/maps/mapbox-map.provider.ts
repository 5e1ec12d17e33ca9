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
import { TemplateService } from '../util/template.service';
import { MapProviderBase } from './map-provider.base';
import { getRadiusOnZoom } from './map-search-radius';
import { LngLat, MapboxLibrary, MapboxMap, MapboxMarker, loadMapboxLibrary } from './mapbox-library';

const PUBLIC_STYLE = 'mapbox://styles/mapbox/streets-v11';
const AFTER_ZOOM = 500;
const AFTER_DRAG = 400;

/** Ids of the elements in which the three maps live. */
export enum MapboxContainer {
  desktop = 'mapbox',
  mobile = 'mapboxM',
  modal = 'mapboxModal',
}

/** Draws the finder's maps and, where the settings allow it, searches anew where the guest has moved one. */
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

  // Each is named like the element in which it lives, and there only while it is drawn.
  private mapbox?: MapboxMap;
  private mapboxM?: MapboxMap;
  private mapboxModal?: MapboxMap;

  private library?: MapboxLibrary;
  private isMobileWidth = false;
  /** The maps that shall take the end of their next flight for no wish of the guest's. */
  private readonly onLocationSelectedFly = new Set<MapboxContainer>();

  /** What the page shows, as a flight there takes it. */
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
  /** The place last searched at. */
  private customLocation?: MapCenter;
  private debounceGetCurrentPos?: ReturnType<typeof setTimeout>;
  private debugMarker?: MapboxMarker;
  /** The zoom at which a map that is flying will land: on the way it looks at the country from high above. */
  private readonly landingZooms = new WeakMap<MapboxMap, number>();
  private unmounts = 0;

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
    // Left meanwhile: nobody would take a map away that came now.
    if (unmounts !== this.unmounts || this[container]) return;
    this.outside(() => this.createMap(library, container));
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
      this.mapbox?.remove();
      this.mapboxM?.remove();
      this.mapbox = this.mapboxM = this.focus = undefined;
    }
    void clearMapboxCache();
  }

  /** Shows a place with the restaurants around it. The markers before it stay: `setLocations` takes them away. */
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
    this.outside(() => {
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
    // A pin stands above its place: the place goes below the middle, or a low map would cut the selected pin off.
    const offset: [number, number] = [0, this.selectedPinHeight() / 2];
    this.outside(() => {
      for (const map of [this.mapbox, this.mapboxM, this.mapboxModal]) {
        if (!map) continue;
        // The locate-me button flies as well, and where it would land is not known.
        const zoomNow = map.isZooming() ? this.zoom : map.getZoom();
        const landingZoom = zoom || (this.landingZooms.get(map) ?? zoomNow);
        // The flight before it, if any, ends here.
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
      // It flies to the guest, who may have named another place meanwhile.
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
    map.on('load', () => followSize(map));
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

  /** One timer for all maps: the guest has to stop before anything happens. */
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

  /** The facade keeps what goes wrong. */
  private search(map: MapboxMap, { lat, lng }: MapCenter, radius: number): void {
    if (!this.isDrawn(map)) return;
    this.zone.run(() => this.actions.getLocations(lat, lng, radius).catch(() => undefined));
  }

  private isDrawn(map: MapboxMap): boolean {
    return [this.mapbox, this.mapboxM, this.mapboxModal].includes(map);
  }

  private radiusOf(map: MapboxMap): number {
    return getRadiusOnZoom(map.getZoom(), this.isMobileWidth);
  }

  /** Shows developers how far the last search went. */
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

  /** What the library does must not make Angular look at the whole app, sixty times a second. */
  private outside<T>(work: () => T): T {
    return this.zone.runOutsideAngular(work);
  }

  private addPin(map: MapboxMap, location: Restaurant, elementId: string): void {
    const element = this.document.createElement('div');
    element.id = elementId;
    element.setAttribute('role', 'img');
    element.setAttribute('aria-label', location.streetaddress);
    // The tip of the pin stays on the restaurant, however large the pin is.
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
    // The library's own pin, which the picture replaces.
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

/** The library looks at the window only, but the page gives the map more or less room by itself. */
function followSize(map: MapboxMap): void {
  const watch = new ResizeObserver(() => map.resize());
  watch.observe(map.getContainer());
  map.on('remove', () => watch.disconnect());
}

/** The library leaves its tiles behind in the browser's storage. */
async function clearMapboxCache(): Promise<void> {
  try {
    for (const name of await caches.keys()) if (name.includes('mapbox')) await caches.delete(name);
  } catch {
    // Not every page may use that storage.
  }
}
