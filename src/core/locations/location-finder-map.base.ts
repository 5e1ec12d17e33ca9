import { Directive, inject, input, signal } from '@angular/core';
import { exhaustMap, switchMap } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { MapProviderService } from '../maps/map-provider.service';
import { Restaurant } from '../models/restaurant.model';
import { FIRST_ZOOM, MIDDLE_OF_THE_COUNTRY, MapCenter } from '../providers/map-provider';
import { PageVisit, PageWork } from '../shell/page-visit';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { FinderService } from './finder.service';

export type SubTab = 'nearby' | 'recents' | 'favorites';

const ONE_LOCATION_ZOOM = 16;
/** The map needs its element on the page, and then a moment to settle. */
const TO_SETTLE = 100;

/** First layer of `LocationFinderBase`: what the page shows, and its map. */
@Directive()
export abstract class LocationFinderMapBase {
  /** In a modal the guest only picks a restaurant. */
  readonly inModalView = input(false);

  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly finder = inject(FinderService);
  protected readonly map = inject(MapProviderService);

  protected readonly visit = new PageVisit();
  /** A new search replaces the one before. */
  readonly searches = new PageWork(this.visit, switchMap);
  /** While one order begins, a second tap does nothing. */
  readonly orders = new PageWork(this.visit, exhaustMap);

  /** Between entering and leaving. */
  readonly pageInView = signal(false);
  readonly currentSubTab = signal<SubTab>('nearby');
  /** What the latest search has found; none before there was one. */
  readonly locations = signal<Restaurant[] | null>(null);
  readonly recents = signal<Restaurant[] | null>(null);
  readonly favLocations = signal<Restaurant[] | null>(null);
  protected readonly lists = { nearby: this.locations, recents: this.recents, favorites: this.favLocations };
  readonly selectedLocationId = signal<Restaurant['id'] | null>(null);
  readonly hoveredLocation = signal<Restaurant | null>(null);

  /** The map is made when it is wanted for the first time. */
  readonly mapEnabled = signal(false);
  readonly mapExpanded = signal(false);
  /** It was wanted, and did not come. Whoever asks again tries anew. */
  readonly isMapMissing = signal(false);

  /** Where the map stands while there is no restaurant to show. */
  protected mapFocusOnLoad = MIDDLE_OF_THE_COUNTRY;
  protected noSelectionZoom = FIRST_ZOOM;

  /** Changes the list on show. */
  onSubTabChange(subTab: SubTab): void {
    this.currentSubTab.set(subTab);
  }

  /** For a screen that keeps its map in step with the list on show, which has changed. */
  updateAllLocations(): void {
    // Without one there is nothing to do.
  }

  async toggleMap(): Promise<void> {
    this.mapExpanded.update((isShown) => !isShown);
    if (this.mapEnabled()) return;
    this.isMapMissing.set(false);
    await new Promise<void>((resolve) => this.visit.after(TO_SETTLE, resolve));
    const isThere = await this.visit.until(this.map.initMap());
    this.mapEnabled.set(isThere);
    this.isMapMissing.set(!isThere);
    if (!isThere) this.mapExpanded.set(false);
    else if (this.mapExpanded()) this.visit.after(TO_SETTLE, () => this.focusMap());
  }

  /** Brings the restaurants of the latest search into view. */
  focusMap(): void {
    const list = this.locations() ?? [];
    this.map.setLocations(list);
    if (!list.length) this.map.focusMap(this.mapFocusOnLoad, this.noSelectionZoom);
    else this.map.focusMap(middleOf(list), list.length > 1 ? this.map.getZoom() : ONE_LOCATION_ZOOM);
  }

  protected unmountMap(): void {
    this.mapEnabled.set(false);
    this.mapExpanded.set(false);
    this.isMapMissing.set(false);
    this.map.unmountMapInstance();
  }
}

function middleOf(list: Restaurant[]): MapCenter {
  const mean = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0) / numbers.length;
  return { lat: mean(list.map(({ latitude }) => latitude)), lng: mean(list.map(({ longitude }) => longitude)) };
}
