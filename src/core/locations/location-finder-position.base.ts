import { Directive, inject, signal } from '@angular/core';
import { switchMap } from 'rxjs';
import { texts } from '../i18n/texts';
import { DevicePosition } from '../native/device-position.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { NativeShellService } from '../shell/native-shell.service';
import { PageWork } from '../shell/page-visit';
import { LocationStateActions } from '../state/location-state-actions.service';
import { Point } from './distance';
import { LocationFinderMapBase } from './location-finder-map.base';

const BROWSER_OPTIONS = { timeout: 10_000, enableHighAccuracy: true, maximumAge: 3600 };
/** By the browser's number of the failure. */
const FAILURES: Record<number, string | undefined> = {
  1: 'to_find_nearest_location',
  2: 'location_info_unavailable',
  3: 'location_request_timed_out',
};

/** Second layer of `LocationFinderBase`: where the guest is, and the restaurants around. */
@Directive()
export abstract class LocationFinderPositionBase extends LocationFinderMapBase {
  /** The device is being asked, and perhaps its owner. */
  readonly locating = new PageWork(this.visit, switchMap);
  /** Why the device doesn't tell. */
  readonly useMyLocationErrorMessage = signal('');
  protected myLocation: Point | null = null;

  protected readonly nativeShell = inject(NativeShellService);
  private readonly device = inject(DevicePosition);
  private readonly mapRequests = inject(LocationStateActions);
  private readonly text = texts('Error');

  /** The guest has named a place, which counts more than where she is. */
  protected abstract hasChosenPlace(): boolean;

  /** Shows the restaurants around the guest. */
  protected async locate(): Promise<void> {
    if (CoreEnvironment.enhancedMapFeatures) this.mapRequests.requestFlyToLocation(true);
    this.useMyLocationErrorMessage.set('');
    this.onSubTabChange('nearby');
    if (await this.visit.until(this.mayLocate())) await this.getCurrentPosition();
  }

  protected isPhone(): boolean {
    return !!CoreEnvironment.isMobileApp && this.device.isNative();
  }

  private async mayLocate(): Promise<boolean> {
    if (!this.isPhone()) return this.device.isAvailable();
    return this.nativeShell.requestLocationPermission({ askSettings: true }).catch(() => false);
  }

  private async getCurrentPosition(): Promise<void> {
    const { isKiosk, kioskLocationId: home } = CoreEnvironment;
    const position =
      isKiosk && home ? this.ownPlace(home) : this.device.read(this.isPhone() ? undefined : BROWSER_OPTIONS);
    try {
      this.getCurrentPositionSuccess(await this.visit.until(position));
    } catch (failure) {
      // A phone gives no reason that would help the guest: the page then asks for a place.
      if (this.isPhone()) return;
      const { code } = failure as Partial<GeolocationPositionError>;
      this.useMyLocationErrorMessage.set(this.text(FAILURES[code ?? 0] ?? 'unknown_error'));
    }
  }

  /** A kiosk stands in its restaurant, which leads the list then. */
  private async ownPlace(home: number): Promise<{ coords: Point }> {
    const coords = await this.actions.findLocation(home);
    if (!coords) throw new Error(`There is no restaurant ${home}.`);
    return { coords };
  }

  private getCurrentPositionSuccess(position: { coords: Point }): void {
    const { latitude, longitude } = position.coords;
    this.mapFocusOnLoad = { lat: latitude, lng: longitude };
    this.noSelectionZoom = 12;
    this.finder.positionSource.next(position);
    if (!this.hasChosenPlace()) this.searches.begin(() => this.actions.getLocations(latitude, longitude));
  }

  /** For a button of a brand's screen. */
  useMyLocation(): void {
    this.locating.begin(() => this.locate());
  }
}
