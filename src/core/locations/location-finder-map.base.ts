import { Directive, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { exhaustMap, switchMap } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { MapProviderService } from '../maps/map-provider.service';
import { Restaurant } from '../models/restaurant.model';
import { DevicePosition } from '../native/device-position.adapter';
import { FIRST_ZOOM, MIDDLE_OF_THE_COUNTRY, MapCenter } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { NativeShellService } from '../shell/native-shell.service';
import { PageLeft, PageVisit, PageWork, ignoreLeft } from '../shell/page-visit';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { LocationStateActions } from '../state/location-state-actions.service';
import { Point } from './distance';
import { PositionAnswer } from './finder-candidates.base';
import { FinderService } from './finder.service';

export type SubTab = 'nearby' | 'recents' | 'favorites';

const ONE_LOCATION_ZOOM = 16;
/** The time to render the map's element, and then the time until the new map can move. */
const MAP_DELAY_MS = 100;
const BROWSER_OPTIONS = { timeout: 10_000, enableHighAccuracy: true, maximumAge: 3600 };
/** Keys of the messages by the browser's error code. */
const FAILURES: Record<number, string | undefined> = {
  1: 'to_find_nearest_location',
  2: 'location_info_unavailable',
  3: 'location_request_timed_out',
};

/** Base layer of `LocationFinderBase`: lists, the guest's position and the map. */
@Directive()
export abstract class LocationFinderMapBase {
  /** Whether the finder is in a dialog, where the guest only chooses a restaurant. */
  readonly inModalView = input(false);

  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly finder = inject(FinderService);
  protected readonly map = inject(MapProviderService);

  readonly visit = new PageVisit();
  /** Reads the position, and may ask for permission. */
  readonly locating = new PageWork(this.visit, switchMap);
  /** A new search replaces the one before. */
  readonly searches = new PageWork(this.visit, switchMap);
  /** While an order is started, further taps are ignored. */
  readonly orders = new PageWork(this.visit, exhaustMap);

  readonly isLooking = computed(() => this.searches.isRunning() || this.locating.isRunning());
  /** Whether the guest's own device may be asking for access to the position. */
  readonly isAskingForPosition = computed(
    () => this.locating.isRunning() && !this.searches.isRunning() && !CoreEnvironment.isKiosk,
  );
  /** Whether `searches` or `locating` has failed. Keeps its value during a retry, so that the page doesn't flicker. */
  readonly hasLoadFailed = linkedSignal<boolean | null, boolean>({
    source: () => (this.isLooking() ? null : this.searches.hasFailed() || this.locating.hasFailed()),
    computation: (hasFailed, before) => hasFailed ?? before?.value ?? false,
  });

  /** Whether the guest is on this page. */
  readonly pageInView = signal(false);
  readonly currentSubTab = signal<SubTab>('nearby');
  /** The found restaurants; `null` before a search. */
  readonly locations = signal<Restaurant[] | null>(null);
  readonly recents = signal<Restaurant[] | null>(null);
  readonly favLocations = signal<Restaurant[] | null>(null);
  readonly lists = { nearby: this.locations, recents: this.recents, favorites: this.favLocations };
  readonly selectedLocationId = signal<Restaurant['id'] | null>(null);
  readonly hoveredLocation = signal<Restaurant | null>(null);

  /** Whether the map exists. It is created when first opened. */
  readonly mapEnabled = signal(false);
  readonly mapExpanded = signal(false);
  /** Whether the map can't be shown, for example after a failure. Opening it again retries. */
  readonly isMapMissing = signal(false);

  /** Why the position is unknown. */
  readonly useMyLocationErrorMessage = signal('');
  myLocation: Point | null = null;
  /** The map's centre if there is no restaurant to show. */
  protected mapFocusOnLoad = MIDDLE_OF_THE_COUNTRY;
  protected noSelectionZoom = FIRST_ZOOM;

  protected readonly nativeShell = inject(NativeShellService);
  private readonly device = inject(DevicePosition);
  private readonly mapRequests = inject(LocationStateActions);
  private readonly text = texts('Error');

  onSubTabChange(subTab: SubTab): void {
    this.currentSubTab.set(subTab);
  }

  /** Called after the shown list has changed. Overridden by screens that update their map. */
  updateAllLocations(): void {
    // By default, does nothing.
  }

  async toggleMap(): Promise<void> {
    this.mapExpanded.update((isShown) => !isShown);
    if (this.mapEnabled()) return;
    this.isMapMissing.set(false);
    await new Promise<void>((resolve) => this.visit.after(MAP_DELAY_MS, resolve));
    const isThere = await this.visit.until(this.map.initMap()).catch(ignoreLeft);
    if (isThere === undefined) return;
    this.mapEnabled.set(isThere);
    this.isMapMissing.set(!isThere);
    if (!isThere) this.mapExpanded.set(false);
    else if (this.mapExpanded()) this.visit.after(MAP_DELAY_MS, () => this.focusMap());
  }

  /** Shows the restaurants of the latest search on the map. */
  focusMap(): void {
    const list = this.locations() ?? [];
    this.map.setLocations(list);
    if (!list.length) this.map.focusMap(this.mapFocusOnLoad, this.noSelectionZoom);
    else this.map.focusMap(middleOf(list), list.length > 1 ? this.map.getZoom() : ONE_LOCATION_ZOOM);
  }

  /** Whether a place was chosen, which overrides the guest's position. */
  abstract hasChosenPlace(): boolean;

  protected unmountMap(): void {
    this.mapEnabled.set(false);
    this.mapExpanded.set(false);
    this.isMapMissing.set(false);
    this.map.unmountMapInstance();
  }

  /** Shows the restaurants around the guest, unless a place was chosen. */
  protected async locate(): Promise<void> {
    if (CoreEnvironment.enhancedMapFeatures) this.mapRequests.requestFlyToLocation(true);
    this.useMyLocationErrorMessage.set('');
    this.onSubTabChange('nearby');
    await this.searchNearGuest();
  }

  /** Searches near the guest, unless a place was chosen. Keeps the selected tab. */
  protected async searchNearGuest(): Promise<void> {
    const { isKiosk, kioskLocationId: home } = CoreEnvironment;
    if (isKiosk && home) this.getCurrentPositionSuccess(await this.visit.until(this.kioskPosition(home)));
    else if (await this.visit.until(this.requestPermission())) await this.getCurrentPosition();
  }

  /** Repeats what has failed, without changing the selected tab. */
  tryAgain(): void {
    if (this.locating.hasFailed()) this.locating.begin(() => this.searchNearGuest());
    if (this.searches.hasFailed()) this.searches.repeat();
  }

  protected isPhone(): boolean {
    return !!CoreEnvironment.isMobileApp && this.device.isNative();
  }

  private async requestPermission(): Promise<boolean> {
    if (!this.isPhone()) return this.device.isAvailable();
    return this.nativeShell.requestLocationPermission({ askSettings: true }).catch(() => false);
  }

  private async getCurrentPosition(): Promise<void> {
    const options = this.isPhone() ? undefined : BROWSER_OPTIONS;
    try {
      this.getCurrentPositionSuccess(await this.visit.until(this.device.read(options)));
    } catch (failure) {
      if (failure instanceof PageLeft) throw failure;
      // A phone gives no useful reason. The page then asks for a place.
      if (this.isPhone()) return;
      const { code } = failure as Partial<GeolocationPositionError>;
      this.useMyLocationErrorMessage.set(this.text(FAILURES[code ?? 0] ?? 'unknown_error'));
    }
  }

  /** Returns the position of the kiosk's restaurant. Rejects after a failure, so that it is retried. */
  private async kioskPosition(home: number): Promise<PositionAnswer> {
    const coords = await this.actions.findLocation(home);
    if (!coords) throw new Error(`There is no restaurant ${home}.`);
    return { coords };
  }

  private getCurrentPositionSuccess(position: PositionAnswer): void {
    const { latitude, longitude } = position.coords;
    this.mapFocusOnLoad = { lat: latitude, lng: longitude };
    this.noSelectionZoom = 12;
    this.finder.positionSource.next(position);
    if (!this.hasChosenPlace()) this.searches.begin(() => this.actions.getLocations(latitude, longitude));
  }

  // For other brands.

  useMyLocation(): void {
    this.locating.begin(() => this.locate());
  }
}

function middleOf(list: Restaurant[]): MapCenter {
  const mean = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0) / numbers.length;
  return { lat: mean(list.map(({ latitude }) => latitude)), lng: mean(list.map(({ longitude }) => longitude)) };
}
