import { computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { GorvelAdmin } from '../../core/api/gorvel-admin.service';
import { ignoreLeft } from '../../core/shell/page-visit';
import { storeText } from '../../core/util/browser-storage';
import { Environment } from '../settings/environment';
import type { CustomLocationFinderComponent } from './custom-location-finder.component';

/** How much of a phone's screen the list covers, in percent; 0 leaves only its handle. */
export type DrawerState = 100 | 50 | 0;

const AUTO_DISPLAY = 'enableMapAutoDisplay';
/** Duration of the change between map and list in milliseconds; 0 if the guest prefers no motion. */
export function moveTime(): number {
  const time = getComputedStyle(document.documentElement).getPropertyValue('--time-map');
  return (parseFloat(time) || 0) * (time.endsWith('ms') ? 1 : 1000); // the build writes 500ms as .5s
}

/** The drawer with the finder's list, which shares a phone's screen with the map. */
export class FinderDrawer {
  private readonly chosenState = signal<DrawerState>(100);
  /** The list can only be hidden if there is a map. */
  private readonly state = computed(() => this.chosenState() || (this.page.isMapMissing() ? 50 : 0));
  /** Some deployments have no map, and a modal has no room for one. */
  readonly hasMap = computed(() => !!Environment.mapboxAccessToken && !this.page.inModalView());
  readonly isOpen100 = computed(() => this.state() === 100 || !this.hasMap());
  readonly isOpen50 = computed(() => this.state() === 50 && this.hasMap());
  private readonly isMapAsked = signal(false);
  /** Whether the page reports a missing map. Only guests who have asked for the map get this report. */
  readonly showsMissingMap = computed(() => this.page.isMapMissing() && this.isMapAsked());
  /** How far the handle is dragged down, in pixels; `null` if it isn't dragged. */
  readonly dragged = signal<number | null>(null);

  private readonly isListThere = toObservable(computed(() => !this.page.isLooking()));
  private readonly admin = inject(GorvelAdmin);
  private startYDrag = 0;

  constructor(private readonly page: CustomLocationFinderComponent) {}

  enter(): void {
    if (this.page.isMobile()) void this.openMapByItself().catch(ignoreLeft);
  }

  /** Resets the drawer for the next visit. */
  leave(): void {
    this.chosenState.set(100);
    this.isMapAsked.set(false);
  }

  /** Shows or hides the map when the guest asks for it. */
  toggleMapSync(): Promise<void> {
    this.isMapAsked.set(true);
    return this.toggleMap();
  }

  resizeMapView(state: DrawerState): void {
    const { mapExpanded, visit } = this.page;
    this.chosenState.set(state);
    if (state !== 100 && !mapExpanded()) void this.toggleMapSync();
    // Keep the map until the drawer covers it.
    if (state === 100) visit.after(moveTime(), () => mapExpanded.set(!this.isOpen100()));
  }

  onDragStart(event: PointerEvent): void {
    (event.target as HTMLElement).setPointerCapture(event.pointerId);
    this.startYDrag = event.clientY;
    this.dragged.set(0);
  }

  onDragMove(event: PointerEvent): void {
    if (this.dragged() !== null) this.dragged.set(event.clientY - this.startYDrag);
  }

  /** A tap counts as a drag upwards. */
  onDragEnd(): void {
    const isDown = (this.dragged() ?? 0) > 0;
    this.dragged.set(null);
    if (isDown) this.resizeMapView(this.isOpen100() ? 50 : 0);
    else this.resizeMapView(this.isOpen50() ? 100 : 50);
  }

  /** Opens the map on phones if the brand's editors want it. Their setting is stored for the session. */
  private async openMapByItself(): Promise<void> {
    if (!this.hasMap() || sessionStorage.getItem(AUTO_DISPLAY) === 'false') return;
    // A low screen only has room for the restaurants. Large text makes any screen low.
    if (matchMedia('(max-height: 39rem)').matches) return;
    const { visit, isMapMissing, mapExpanded } = this.page;
    // Reserve the map's space, even if no map follows, so that nothing moves under the guest's finger.
    this.chosenState.set(50);
    const isWanted = await visit.until(this.askEditors().catch(() => false));
    if (!isWanted) {
      // If the guest has asked for the map meanwhile, `toggleMap` reports whether it loads.
      if (!this.isMapAsked()) isMapMissing.set(true);
      return;
    }
    // Load the list first, because a map is slow.
    await visit.until(firstValueFrom(this.isListThere.pipe(filter(Boolean))));
    if (this.isOpen50() && !mapExpanded()) await this.toggleMap();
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
    storeText(sessionStorage, AUTO_DISPLAY, `${isWanted}`);
    return isWanted;
  }
}
