import { Injectable, inject } from '@angular/core';
import { GorvelMapProvider } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { TemplateService } from '../util/template.service';
import { MapProviderBase } from './map-provider.base';
import { loadOutsideLibrary } from './outside-library';

const SCRIPT = 'https://maps.googleapis.com/maps/api/js';

/** Loads Google's map library, but draws no map. */
@Injectable({ providedIn: 'root' })
export class GoogleMapProvider extends MapProviderBase implements GorvelMapProvider {
  private readonly scripts = inject(TemplateService);

  async initMap(): Promise<boolean> {
    const address = `${SCRIPT}?key=${encodeURIComponent(CoreEnvironment.gmapKey ?? '')}`;
    await loadOutsideLibrary(this.scripts, address, 'google');
    return true;
  }

  // Without a map, these do nothing.
  unmountMapInstance(): void {}
  focusMap(): void {}
  setLocations(): void {}
  openLocationDrawer(): void {}
  setCustomMarkerStyle(): void {}
  flyToMyLocation(): void {}
  onHoverMarker(): void {}
  onLeaveMarker(): void {}
  onSelectedLocationMarker(): void {}
}
