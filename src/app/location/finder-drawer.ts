import { computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { GorvelAdmin } from '../../core/api/gorvel-admin.service';
import { keepText } from '../../core/util/browser-storage';
import type { CustomLocationFinderComponent } from './custom-location-finder.component';

/** How much of a phone's screen the list has: all of it, half, or nothing but its handle. */
export type DrawerState = 100 | 50 | 0;

const AUTO_DISPLAY = 'enableMapAutoDisplay';
/** How long the map and the list take to change places: the style sheets' --time-map. */
export const MOVE = 500;

/** The drawer with the finder's list, which shares a phone's screen with the map. */
export class FinderDrawer {
  private readonly chosenState = signal<DrawerState>(100);
  /** Behind a list that is out of the way there has to be a map. */
  private readonly state = computed(() => this.chosenState() || (this.page.isMapMissing() ? 50 : 0));
  readonly hasMap = computed(() => !this.page.inModalView());
  readonly isOpen100 = computed(() => this.state() === 100 || !this.hasMap());
  readonly isOpen50 = computed(() => this.state() === 50 && this.hasMap());
  private readonly isMapAsked = signal(false);
  /** Told to a guest who has asked for the map. One that the page offers by itself is not missed. */
  readonly isMapMissed = computed(() => this.page.isMapMissing() && this.isMapAsked());
  /** How far the finger has pulled the handle down. */
  readonly dragged = signal<number | null>(null);

  private readonly isListThere = toObservable(computed(() => !this.page.isLooking()));
  private readonly admin = inject(GorvelAdmin);
  private startYDrag = 0;

  constructor(private readonly page: CustomLocationFinderComponent) {}

  /** The search box's way to the map, and the drawer's. */
  toggleMapSync(): Promise<void> {
    this.isMapAsked.set(true);
    return this.toggleMap();
  }

  resizeMapView(state: DrawerState): void {
    const { mapExpanded, visit } = this.page;
    this.chosenState.set(state);
    if (state !== 100 && !mapExpanded()) void this.toggleMapSync();
    // The map stays until the drawer has covered it.
    if (state === 100) visit.after(MOVE, () => mapExpanded.set(!this.isOpen100()));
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

  /** The brand's editors may have the map open by itself on phones. They are asked once in a run of the app. */
  async openMapByItself(): Promise<void> {
    if (!this.hasMap() || sessionStorage.getItem(AUTO_DISPLAY) === 'false') return;
    // A low screen, which large text makes of any, has room for the restaurants alone.
    if (matchMedia('(max-height: 39rem)').matches) return;
    const { visit, isMapMissing, mapExpanded } = this.page;
    // Its place is kept free, also when no map comes: nothing may move under the guest's finger.
    this.chosenState.set(50);
    const isWanted = await visit.until(this.askEditors().catch(() => false));
    if (!isWanted) {
      // A guest who has asked for the map meanwhile is told by `toggleMap` whether it comes.
      if (!this.isMapAsked()) isMapMissing.set(true);
      return;
    }
    // The list comes first: a map is heavy.
    await visit.until(firstValueFrom(this.isListThere.pipe(filter(Boolean))));
    if (this.isOpen50() && !mapExpanded()) await this.toggleMap();
  }

  /** The next visit begins with the list alone. */
  reset(): void {
    this.chosenState.set(100);
    this.isMapAsked.set(false);
  }

  private async toggleMap(): Promise<void> {
    const { mapExpanded, visit, pins } = this.page;
    await this.page.toggleMap();
    if (mapExpanded()) visit.after(1500, () => pins.showList());
  }

  private async askEditors(): Promise<boolean> {
    const known = sessionStorage.getItem(AUTO_DISPLAY);
    if (known) return known === 'true';
    const options = await firstValueFrom(this.admin.getOptions());
    const isWanted = options.some(({ name, value }) => name === AUTO_DISPLAY && value === 'true');
    keepText(sessionStorage, AUTO_DISPLAY, `${isWanted}`);
    return isWanted;
  }
}
