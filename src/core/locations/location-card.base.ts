import { Directive, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Router } from '@angular/router';
import { AppStateActions } from '../facade/app-state-actions.service';
import { DELIVERY_SEARCH } from '../handoff/delivery-search';
import { HandoffMode } from '../models/basket-mode';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { LocationService } from '../shell/location.service';
import { NativeShellService } from '../shell/native-shell.service';
import { restaurantHeart } from '../shell/restaurant-heart';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** A restaurant's card in a list, or its drawer. The page starts the orders. */
@Directive()
export abstract class LocationCardBase {
  readonly location = input<Restaurant | null>();
  /** The restaurant selected on the page. */
  readonly selectedLocationId = input<Restaurant['id'] | string | null>(-1);
  readonly host = input<string>();
  /** Whether the restaurant is a favourite. */
  readonly saved = input(false);
  /** The member; guests see no heart. */
  readonly authentication = input<User | null>();
  /** Whether a favourite can be removed here. */
  readonly editable = input(true);
  readonly layout = input('defaultTemplate');
  readonly showDistance = input(true);
  readonly customCss = input<string>();

  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- the name by which pages listen
  readonly onSelected = output<Restaurant>();
  /** The restaurant, or a hand-off mode for the order. */
  readonly orderNow = output<Restaurant | HandoffMode>();
  readonly selected = output<Restaurant>();
  readonly updateNow = output<void>();
  readonly orderCurbside = output<Restaurant>();
  /** `undefined` if a drawer closes. */
  readonly useThisLocation = output<Restaurant | undefined>();

  protected readonly environment = CoreEnvironment;
  protected readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly router = inject(Router);
  private readonly nativeShell = inject(NativeShellService);
  private readonly locationService = inject(LocationService);
  private readonly tapHeart = restaurantHeart();
  /** Whether the member must confirm the removal of a favourite. */
  protected readonly asksToRemove: boolean = false;

  readonly startingTab: string = 'pickupHours';
  readonly currentTab = signal(this.startingTab);
  /** Whether the heart is filled. Changes before the platform responds, and with each new value of `saved`. */
  readonly isSaved = linkedSignal(() => this.saved());

  onLocationSelected(restaurant: Restaurant): void {
    this.onSelected.emit(restaurant);
  }

  orderNowClick(event?: Event, mode?: HandoffMode): void;
  orderNowClick(event?: Event): void {
    event?.stopPropagation();
    this.orderNow.emit(this.restaurant());
  }

  orderDeliveryClick(event: Event): void {
    event.stopPropagation();
    void this.router.navigateByUrl(DELIVERY_SEARCH);
  }

  orderCurbsideClick(event: Event): void {
    event.stopPropagation();
    this.orderCurbside.emit(this.restaurant());
  }

  updateNowClick(): void {
    this.updateNow.emit();
  }

  useThisLocationHandler(): void {
    this.useThisLocation.emit(this.restaurant());
  }

  locationClick(): void {
    this.selected.emit(this.restaurant());
  }

  openLocationDrawer(restaurant: Restaurant): void {
    this.actions.setActiveDrawerLocation(restaurant);
    this.actions.toggleLocationDrawer(true);
    this.selected.emit(restaurant);
  }

  closeLocationDrawer(): void {
    this.actions.setActiveDrawerLocation(null);
    this.actions.toggleLocationDrawer(false);
    this.useThisLocation.emit(undefined);
  }

  onTabChange(tab: string): void {
    this.currentTab.set(tab);
  }

  /** Replaces the link's own navigation. */
  directionsClick(event: Event): void {
    event.preventDefault();
    this.locationService.directionsClick(this.restaurant());
  }

  clickHeart(event: Event, restaurant: Restaurant): void {
    event.stopPropagation();
    void this.toggleFavorite(restaurant);
  }

  async toggleFavorite(restaurant: Restaurant): Promise<void> {
    const isAdded = !(this.isSaved() && this.editable());
    const { isSaved: heart, asksToRemove } = this;
    if (await this.tapHeart(restaurant, { heart, isAdded, asksToRemove })) this.favoriteChanged?.(restaurant, isAdded);
  }

  externalSite(): void {
    this.nativeShell.launchBrowser(this.restaurant().directionsURL);
  }

  /** The restaurant's own ordering site. A kiosk doesn't open such sites. */
  protected orderingSite(): string | null | undefined {
    return this.environment.isKiosk ? null : this.restaurant().gorvel?.redirect;
  }

  /** Returns the restaurant. Only call this if the card has one. */
  protected restaurant(): Restaurant {
    return this.location()!;
  }

  /** For brands that report favourites. Called after the change was saved. */
  protected favoriteChanged?(restaurant: Restaurant, isAdded: boolean): void;

  // For other brands.

  readonly completeProfile = input(false);
  readonly buttonText = input<string>();
  readonly finderMode = input(false);
  readonly hideInfoIcon = input(false);
  readonly waitListActive = input(false);
  readonly locationHoursModalView = input(false);

  readonly selectedLocation = computed(() => this.state().selectedLocation);
  readonly activeDrawerLocation = computed(() => this.state().activeDrawerLocation);
  readonly locationDrawerIsOpen = computed(() => !!this.state().isOpen);
}
