import { Directive, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Router } from '@angular/router';
import { AppStateActions } from '../facade/app-state-actions.service';
import { HandoffMode } from '../models/basket-mode';
import { Restaurant } from '../models/restaurant.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { LocationService } from '../shell/location.service';
import { NativeShellService } from '../shell/native-shell.service';
import { restaurantHeart } from '../shell/restaurant-heart';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** What one restaurant of a list, or its drawer, tells the page around it. The page does the work: no card begins an order. */
@Directive()
export abstract class LocationCardBase {
  readonly location = input<Restaurant | null>();
  /** The restaurant selected on the page. */
  readonly selectedLocationId = input<Restaurant['id'] | string | null>(-1);
  readonly host = input<string>();
  /** The restaurant is a favourite of the member's. */
  readonly saved = input(false);
  /** The member, to whom the heart is offered. */
  readonly authentication = input<User | null>();
  /** A favourite may be given up here. */
  readonly editable = input(true);
  readonly layout = input('defaultTemplate');
  readonly showDistance = input(true);
  readonly customCss = input<string>();

  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- the name by which pages listen
  readonly onSelected = output<Restaurant>();
  /** The restaurant, or the hand-off mode that the guest has chosen on the card. */
  readonly orderNow = output<Restaurant | HandoffMode>();
  readonly selected = output<Restaurant>();
  readonly updateNow = output<void>();
  readonly orderCurbside = output<Restaurant>();
  /** None when a drawer closes. */
  readonly useThisLocation = output<Restaurant | undefined>();

  protected readonly environment = CoreEnvironment;
  protected readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly router = inject(Router);
  private readonly nativeShell = inject(NativeShellService);
  private readonly locationService = inject(LocationService);
  private readonly tapHeart = restaurantHeart();
  /** A brand may have the member confirm that a favourite goes. */
  protected readonly asksToRemove: boolean = false;

  readonly startingTab: string = 'pickupHours';
  readonly currentTab = signal(this.startingTab);
  /** The heart as it shows. The card changes it by itself, until the page tells otherwise. */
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
    void this.router.navigate(['/order/action/delivery']);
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

  /** In place of the link's own navigation. */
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

  /** The restaurant of a card that shows one: only then is there anything to press. */
  protected restaurant(): Restaurant {
    return this.location()!;
  }

  /** For a brand that reports it. The member's list has been loaded again by then. */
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
