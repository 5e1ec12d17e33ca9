import { Injectable, Injector, inject } from '@angular/core';
import { Restaurant } from '../models/restaurant.model';
import { FIRST_ZOOM, GorvelMapProvider, MapCenter, MarkerStyle } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { MapProviderType } from '../settings/provider-kinds';
import { Logger } from '../util/logger.service';

/** The pages' access to the map. Loads the provider with the first map. Until then, most calls do nothing. */
@Injectable({ providedIn: 'root' })
export class MapProviderService {
  readonly mapProvider = CoreEnvironment.mapProvider ?? MapProviderType.GOOGLE;
  private readonly load = inject(GorvelMapProvider);
  private readonly injector = inject(Injector);
  private readonly logger = new Logger('MapProviderService');
  private provider?: GorvelMapProvider;
  private markerStyle: MarkerStyle = {};
  private unmounts = 0;

  /** Returns `false` if the map fails. */
  async initMap(modal?: boolean): Promise<boolean> {
    const { unmounts } = this;
    try {
      this.provider ??= this.injector.get(await this.load());
      this.provider.setCustomMarkerStyle(this.markerStyle);
      // If the page was left meanwhile, don't create a map: nothing would remove it.
      if (unmounts === this.unmounts) await this.provider.initMap(modal);
      return true;
    } catch (failure) {
      this.logger.error('The map did not come', failure);
      return false;
    }
  }

  unmountMapInstance(modal?: boolean): void {
    this.unmounts++;
    this.provider?.unmountMapInstance(modal);
  }

  focusMap(center: MapCenter, zoom: number): void {
    this.provider?.focusMap(center, zoom);
  }

  setLocations(locations?: Restaurant[] | null): void {
    if (this.mapProvider === MapProviderType.MAPBOX) this.provider?.setLocations(locations);
  }

  /** Sets the style of new markers, also on later maps. */
  setCustomMarkerStyle(style: MarkerStyle): void {
    this.markerStyle = { ...this.markerStyle, ...style };
    this.provider?.setCustomMarkerStyle(style);
  }

  initMarkerForLocation(location: Restaurant): void {
    this.provider?.initMarkerForLocation(location);
  }

  getZoom(): number {
    return this.provider?.getZoom() ?? FIRST_ZOOM;
  }

  setZoom(zoom: number): void {
    this.provider?.setZoom(zoom);
  }

  flyToMyLocation(lng: number, lat: number): void {
    this.provider?.flyToMyLocation(lng, lat);
  }

  removeAllMarkers(): void {
    this.provider?.removeAllMarkers();
  }

  onHoverMarker(id: number): void {
    this.provider?.onHoverMarker(id);
  }

  onLeaveMarker(id: number): void {
    this.provider?.onLeaveMarker(id);
  }

  onSelectedLocationMarker(id: number): void {
    this.provider?.onSelectedLocationMarker(id);
  }
}
