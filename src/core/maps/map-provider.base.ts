import { Restaurant } from '../models/restaurant.model';
import { FIRST_ZOOM, MIDDLE_OF_THE_COUNTRY, MapCenter, MarkerStyle } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';

/** State that remains when a map is removed, so that the next one starts at the same place. */
export abstract class MapProviderBase {
  protected mapCenter = MIDDLE_OF_THE_COUNTRY;
  protected zoom = FIRST_ZOOM;
  protected locations: Restaurant[] = [];
  protected readonly customMarkerOverride: MarkerStyle = {
    width: '50px',
    height: '80px',
    backgroundRepeat: 'no-repeat',
    backgroundSize: '50px',
    backgroundImage: markerImage(),
    transition: 'width ease 0.25s, height ease 0.25s, background-size ease 0.25s',
    onInteract: { width: '100px', height: '160px', backgroundSize: '100px' },
  };

  /** Overrides the given properties. A given `onInteract` replaces the previous one completely. */
  setCustomMarkerStyleProperties(style: MarkerStyle): void {
    Object.assign(this.customMarkerOverride, style);
  }

  setLngLat(center: MapCenter): void {
    this.mapCenter = center;
  }

  getMapCenter(): MapCenter {
    return this.mapCenter;
  }

  setZoom(zoom: number): void {
    this.zoom = zoom;
  }

  getZoom(): number {
    return this.zoom;
  }

  initMarkerForLocation(location: Restaurant): void;
  initMarkerForLocation(): void {
    // Overridden by maps with markers.
  }

  removeAllMarkers(): void {
    // Overridden by maps with markers.
  }
}

function markerImage(): string {
  const { isMobileApp, mapDropletImageMobile, mapDropletImageDesktop } = CoreEnvironment;
  const image = isMobileApp ? mapDropletImageMobile : mapDropletImageDesktop;
  return image ? `url("${image}")` : 'none';
}
