import { DOCUMENT, NgZone, inject } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';
import { MarkerStyle } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { MapProviderBase } from './map-provider.base';
import { MapboxContainer } from './mapbox-container';
import { LngLat, MapboxLibrary, MapboxMap, MapboxMarker } from './mapbox-library';

const placeOf = ({ longitude, latitude }: Restaurant): LngLat => [longitude, latitude];

/** First layer of `MapboxMapProvider`: its maps, and the restaurants' markers on them. */
export abstract class MapboxMarkersBase extends MapProviderBase {
  // Each is named like the element in which it lives, and there only while it is drawn.
  protected mapbox?: MapboxMap;
  protected mapboxM?: MapboxMap;
  protected mapboxModal?: MapboxMap;

  protected library?: MapboxLibrary;
  protected isMobileWidth = false;
  /** The maps that shall take the end of their next flight for no wish of the guest's. */
  protected readonly onLocationSelectedFly = new Set<MapboxContainer>();

  protected readonly document = inject(DOCUMENT);
  protected readonly zone = inject(NgZone);

  private markers: MapboxMarker[] = [];
  private allMarkerIds: number[] = [];
  private selectingMarkerId?: number;

  abstract openLocationDrawer(location: Restaurant): void;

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
        const marker = new this.library!.Marker().setLngLat(placeOf(location)).addTo(this.mapboxModal);
        this.dress(marker.getElement());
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

  protected selectedPinHeight(): number {
    const { onInteract, height } = this.customMarkerOverride;
    const style = typeof onInteract === 'object' ? onInteract['height'] : height;
    return parseFloat(`${style}`) || 0;
  }

  /** What the library does must not make Angular look at the whole app, sixty times a second. */
  protected outside<T>(work: () => T): T {
    return this.zone.runOutsideAngular(work);
  }

  private addPin(map: MapboxMap, location: Restaurant, elementId: string): void {
    const element = this.document.createElement('div');
    element.id = elementId;
    element.setAttribute('role', 'img');
    element.setAttribute('aria-label', location.streetaddress);
    // The tip of the pin stays on the restaurant, however large the pin is.
    const marker = new this.library!.Marker({ element, anchor: 'bottom' }).setLngLat(placeOf(location)).addTo(map);
    this.dress(element);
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

  private dress(element: HTMLElement): void {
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
