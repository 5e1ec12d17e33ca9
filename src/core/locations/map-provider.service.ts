import { Injectable, inject } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { MapProviderType } from '../settings/provider-kinds';
import { GorvelMapProvider, MapCenter, MarkerStyle } from './map-provider';

/** The map as pages know it, whoever draws it. */
@Injectable({ providedIn: 'root' })
export class MapProviderService {
  readonly mapProvider = CoreEnvironment.mapProvider ?? MapProviderType.GOOGLE;
  private readonly provider = inject(GorvelMapProvider);

  /** False when there can be no map: the list of restaurants then stands alone. */
  async initMap(modal?: boolean): Promise<boolean> {
    try {
      await this.provider.initMap(modal);
      return true;
    } catch {
      return false;
    }
  }

  unmountMapInstance(modal?: boolean): void {
    this.provider.unmountMapInstance(modal);
  }

  focusMap(center: MapCenter, zoom: number): void {
    this.provider.focusMap(center, zoom);
  }

  setLocations(locations?: Restaurant[] | null): void {
    if (this.mapProvider === MapProviderType.MAPBOX) this.provider.setLocations(locations);
  }

  setCustomMarkerStyle(style: MarkerStyle): void {
    this.provider.setCustomMarkerStyle(style);
  }

  initMarkerForLocation(location: Restaurant): void {
    this.provider.initMarkerForLocation(location);
  }

  getZoom(): number {
    return this.provider.getZoom();
  }

  setZoom(zoom: number): void {
    this.provider.setZoom(zoom);
  }

  /** The longitude comes first. */
  flyToMyLocation(lng: number, lat: number): void {
    this.provider.flyToMyLocation(lng, lat);
  }

  removeAllMarkers(): void {
    this.provider.removeAllMarkers();
  }

  onHoverMarker(id: number): void {
    this.provider.onHoverMarker(id);
  }

  onLeaveMarker(id: number): void {
    this.provider.onLeaveMarker(id);
  }

  onSelectedLocationMarker(id: number): void {
    this.provider.onSelectedLocationMarker(id);
  }
}
