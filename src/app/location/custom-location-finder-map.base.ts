import { BreakpointObserver, Breakpoints } from '@angular/cdk/layout';
import { Directive, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, map } from 'rxjs';
import { GorvelAdmin } from '../../core/api/gorvel-admin.service';
import { TimingService } from '../../core/handoff/timing.service';
import { SubTab } from '../../core/locations/location-finder-map.base';
import { LocationFinderBase } from '../../core/locations/location-finder.base';
import { Restaurant } from '../../core/models/restaurant.model';
import { MarkerStyle } from '../../core/providers/map-provider';
import { LocationStateSelectors } from '../../core/state/location-state-selectors.service';
import { Environment } from '../settings/environment';

/** How much of a phone's screen the list has: all of it, half, or nothing but its handle. */
export type DrawerState = 100 | 50 | 0;

const AUTO_DISPLAY = 'enableMapAutoDisplay';
/** How long the map and the list take to change places: the style sheets' --time-map. */
const MOVE = 500;
/** How long the map takes to fly somewhere. */
const FLIGHT = 1000;

/** The brand's layer of the finder: pins that follow the lists, and the drawer that shares a phone's screen with the map. */
@Directive()
export abstract class CustomLocationFinderMapBase extends LocationFinderBase {
  readonly isMobile = toSignal(
    inject(BreakpointObserver)
      .observe([Breakpoints.Handset, Breakpoints.TabletPortrait])
      .pipe(map(({ matches }) => matches)),
    { requireSync: true },
  );
  private readonly chosenState = signal<DrawerState>(100);
  /** Behind a list that is out of the way there has to be a map. */
  private readonly drawerState = computed(() => this.chosenState() || (this.isMapMissing() ? 50 : 0));
  readonly hasMap = computed(() => !this.inModalView());
  readonly isOpen100 = computed(() => this.drawerState() === 100 || !this.hasMap());
  readonly isOpen50 = computed(() => this.drawerState() === 50 && this.hasMap());
  private readonly isMapAsked = signal(false);
  /** Told to a guest who has asked for the map. One that the page offers by itself is not missed. */
  readonly isMapMissed = computed(() => this.isMapMissing() && this.isMapAsked());
  /** How far the finger has pulled the drawer's handle down. */
  readonly dragged = signal<number | null>(null);

  private readonly isListThere = toObservable(computed(() => !this.searches.isRunning() && !this.locating.isRunning()));
  private readonly slides = viewChild<ElementRef<HTMLElement>>('slides');
  private startYDrag = 0;
  /** The restaurant that the guest has tapped. What the page marks by itself is only a proposal. */
  private chosenId: Restaurant['id'] | null = null;
  private readonly timing = inject(TimingService);
  private readonly admin = inject(GorvelAdmin);
  private readonly mapState = inject(LocationStateSelectors);

  override ionViewWillEnter(): void {
    this.map.setCustomMarkerStyle(markerStyle());
    super.ionViewWillEnter();
    if (Environment.enhancedMapFeatures?.autoScrollLocationList) {
      this.visit.follow(this.mapState.scrollLocationToView, (id) => id !== undefined && this.showCard(id));
    }
    if (this.isMobile() && this.hasMap()) void this.openMapByItself();
  }

  /** The search box's way to the map, and the drawer's. */
  toggleMapSync(): Promise<void> {
    this.isMapAsked.set(true);
    return this.toggleMapWithList();
  }

  resizeMapView(state: DrawerState): void {
    this.chosenState.set(state);
    if (state !== 100 && !this.mapExpanded()) void this.toggleMapSync();
    // The map stays until the drawer has covered it.
    if (state === 100) this.visit.after(MOVE, () => this.mapExpanded.set(!this.isOpen100()));
  }

  onDragStart(event: PointerEvent): void {
    (event.target as HTMLElement).setPointerCapture(event.pointerId);
    this.startYDrag = event.clientY;
    this.dragged.set(0);
  }

  onDragMove(event: PointerEvent): void {
    if (this.dragged() !== null) this.dragged.set(event.clientY - this.startYDrag);
  }

  /** A tap counts as a pull upwards. */
  onDragEnd(): void {
    const isDown = (this.dragged() ?? 0) > 0;
    this.dragged.set(null);
    if (isDown) this.resizeMapView(this.isOpen100() ? 50 : 0);
    else this.resizeMapView(this.isOpen50() ? 100 : 50);
  }

  /** Each tab begins at its top, wherever the guest was in the one before. On a low screen the whole page scrolls. */
  override onHandoffChange(tab: string): void {
    super.onHandoffChange(tab);
    const list = this.slides()?.nativeElement;
    for (const area of [list, list?.closest('.c-location-finder')]) if (area) area.scrollTop = 0;
  }

  override onSubTabChange(subTab: SubTab): void {
    super.onSubTabChange(subTab);
    const me = subTab === 'nearby' && !this.hasChosenPlace() ? this.myLocation : null;
    if (me && this.mapEnabled()) this.map.flyToMyLocation(me.longitude, me.latitude);
    this.showList(!me);
  }

  /** Keeps the map in step with the list on show. */
  override updateAllLocations(): void {
    this.markOne();
    this.visit.after(MOVE, () => this.showList());
  }

  /** A card is there: the map goes where the selected one is. */
  locationLoaded(location: Restaurant): void {
    if (location.id !== this.selectedLocationId() || !this.mapEnabled()) return;
    if (this.currentSubTab() === 'nearby') this.map.flyToMyLocation(location.longitude, location.latitude);
    this.map.onSelectedLocationMarker(location.id);
  }

  onSelected(location: Restaurant): void {
    this.chosenId = location.id;
    this.selectedLocationId.set(location.id);
    this.moveMap([], location);
  }

  locationHovered(location: Restaurant): void {
    this.hoveredLocation.set(location);
  }

  protected override release(): void {
    super.release();
    this.chosenState.set(100);
    this.isMapAsked.set(false);
  }

  private async toggleMapWithList(): Promise<void> {
    await this.toggleMap();
    if (this.mapExpanded()) this.visit.after(1500, () => this.showList());
  }

  /** Marks the guest's own choice as long as it is in the list, else the first restaurant that takes orders. */
  private markOne(): Restaurant | undefined {
    const list = this.lists[this.currentSubTab()]() ?? [];
    const marked =
      list.find(({ id }) => id === this.chosenId) ?? list.find((location) => this.timing.takesOrders(location));
    if (list.length) this.selectedLocationId.set(marked?.id ?? null);
    return marked;
  }

  private showList(fly = true): void {
    const list = this.lists[this.currentSubTab()]() ?? [];
    const marked = this.markOne();
    if (marked) this.visit.after(0, () => this.cardOf(marked.id)?.scrollIntoView({ block: 'nearest' }));
    this.moveMap(list, marked, fly ? (marked ?? list[0]) : undefined);
  }

  /** Where there is a map, draws the pins of the list anew. */
  private moveMap(list: Restaurant[], selected?: Restaurant, target = selected): void {
    if (!this.mapEnabled()) return;
    if (target) this.map.flyToMyLocation(target.longitude, target.latitude);
    this.visit.after(FLIGHT, () => this.drawPins(list, selected));
  }

  private drawPins(list: Restaurant[], selected?: Restaurant): void {
    // What was replaced during the flight has nothing to show any more.
    if (list.length && list !== this.lists[this.currentSubTab()]()) return;
    if (list.length) this.map.removeAllMarkers();
    for (const location of list) this.map.initMarkerForLocation(location);
    if (selected) this.map.onSelectedLocationMarker(selected.id);
  }

  /** The guest has tapped a pin. */
  private showCard(id: number): void {
    const card = this.cardOf(id);
    if (!card) return;
    this.chosenId = id;
    this.selectedLocationId.set(id);
    this.map.onSelectedLocationMarker(id);
    card.scrollIntoView();
  }

  private cardOf(id: Restaurant['id']): Element | null | undefined {
    return this.slides()?.nativeElement.querySelector(`#Box_${id}`);
  }

  /** The brand's editors may have the map open by itself on phones. They are asked once in a run of the app. */
  private async openMapByItself(): Promise<void> {
    if (sessionStorage.getItem(AUTO_DISPLAY) === 'false') return;
    // Its place is kept free, also when no map comes: nothing may move under the guest's finger.
    this.chosenState.set(50);
    const isWanted = await this.visit.until(this.askEditors().catch(() => false));
    if (!isWanted) {
      // Whether a map comes that the guest has asked for meanwhile is known elsewhere.
      if (!this.isMapAsked()) this.isMapMissing.set(true);
      return;
    }
    // The list comes first: a map is heavy.
    await this.visit.until(firstValueFrom(this.isListThere.pipe(filter(Boolean))));
    if (this.isOpen50() && !this.mapExpanded()) await this.toggleMapWithList();
  }

  private async askEditors(): Promise<boolean> {
    const known = sessionStorage.getItem(AUTO_DISPLAY);
    if (known) return known === 'true';
    const options = await firstValueFrom(this.admin.getOptions());
    const isWanted = options.some(({ name, value }) => name === AUTO_DISPLAY && value === 'true');
    sessionStorage.setItem(AUTO_DISPLAY, `${isWanted}`);
    return isWanted;
  }
}

/** A pin, and how it grows while it is pointed at or selected. */
function markerStyle(): MarkerStyle {
  const [width, height, growth] = [40, 64, 1.7];
  const image = (path = '') => `url("${path}")`;
  return {
    width: `${width}px`,
    height: `${height}px`,
    backgroundRepeat: 'no-repeat',
    backgroundSize: `${width}px`,
    backgroundImage: image(Environment.mapDropletImageDesktop),
    transition: 'width ease 0.25s, height ease 0.25s, background-size ease 0.25s',
    onInteract: {
      zIndex: '1',
      width: `${growth * width}px`,
      height: `${growth * height}px`,
      backgroundSize: `${growth * width}px`,
      backgroundImage: image(Environment.mapDropletImageDesktopSelected),
    },
  };
}
