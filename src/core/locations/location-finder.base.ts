import { Directive, OnDestroy, computed, inject, input, linkedSignal, model, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import {
  EMPTY,
  Observable,
  catchError,
  filter,
  from,
  fromEvent,
  interval,
  map,
  merge,
  scan,
  startWith,
  switchMap,
} from 'rxjs';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { OloOrderingService } from '../api/olo-ordering.service';
import { loadMemberLists } from '../facade/member-lists';
import { HandoffMode } from '../models/basket-mode';
import { GeocodeResult } from '../models/geocode.model';
import { Order } from '../models/order.model';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { User } from '../models/user.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { retryEvents } from '../native/retry-events';
import { CoreEnvironment } from '../settings/core-environment';
import { DashboardService } from '../shell/dashboard.service';
import { SeoService } from '../shell/seo.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { LocationSearchedEvent, StoreViewedEvent } from '../state/event.models';
import { AppRefusal } from '../util/app-refusal';
import { SECOND } from '../util/within';
import { addressOf } from './finder-candidates.base';
import { CANNOT_DELIVER, Candidates } from './finder.service';
import { LocationFinderMapBase, SubTab } from './location-finder-map.base';
import { matchesAddress } from './saved-address';

const LIST_PAGES = 20;
/** Maximum age of the lists when the guest returns to the app. */
const MAX_LIST_AGE = 300 * SECOND;
/** Interval at which a kiosk retries what has failed. */
const RETRY_INTERVAL = 10 * SECOND;
const UNKNOWN_ADDRESS = new AppRefusal({ error: 'Please check the address.' });
const isForPickup = (tab: string) => tab === 'carryout' || tab === 'waitlist';

/**
 * The page where an order starts. Finds restaurants near the guest or near a place, or one that delivers to an address.
 * A brand draws it and updates its map.
 */
@Directive()
export abstract class LocationFinderBase extends LocationFinderMapBase implements OnDestroy {
  readonly showTabs = input(true);
  readonly showSubtabs = input(true);
  readonly modalMessage = input<string>();
  /** Slug of the product or category to open after the order was started. */
  readonly product = model<string | null>();

  /** "carryout", "delivery" or another value of the URL, such as "waitlist". */
  readonly currentTab = signal('carryout');
  readonly nearbyLocationsPage = linkedSignal({ source: this.locations, computation: () => LIST_PAGES });
  /** Passed to the search box. A new record starts a new search, even with the same text. */
  readonly searchTerm = signal({ text: '' });
  /** Whether to suggest regions instead of street addresses. A brand's client may suggest both. */
  readonly regionOnly = signal(false);
  readonly activeDrawerLocation = signal<Restaurant | null>(null);

  readonly authentication = toSignal(this.selectors.authentication);
  /** The addresses of the member, or of the guest. */
  readonly savedAddresses = computed(() => (this.loggedIn() ? this.addresses() : this.addressesGuest()) ?? []);
  readonly addressToDeliverTo = signal<UserDeliveryAddress | null>(null);
  readonly lastUserDeliveryAddress = signal<UserDeliveryAddress | null>(null);
  readonly errorIncompleteDeliveryAddress = signal(false);
  readonly errorCannotDeliverToThatAddress = signal(false);

  protected readonly loggedIn = signal(false);
  protected readonly router = inject(Router);
  protected readonly dashboard = inject(DashboardService);
  protected readonly seo = inject(SeoService);
  protected readonly events = inject(EventStateActions);
  private readonly route = inject(ActivatedRoute);
  private readonly locationClient = inject(GorvelLocationService);
  private readonly ordering = inject(OloOrderingService);

  private readonly addresses = toSignal(
    this.selectors.addresses.pipe(map((list) => this.dashboard.filterDuplicateAddresses(list))),
  );
  private readonly addressesGuest = computed(() => this.selectors.now().addressesGuest);
  private readonly resume = inject(AppLifecycle).resume;
  private readonly retries = retryEvents();
  private routeQueryParameter = '';
  private foundAt = 0;
  /** The list before the guest opened the delivery tab. */
  private previousLocations: Restaurant[] | null = null;

  ionViewWillEnter(): void {
    this.visit.begin();
    this.pageInView.set(true);
    this.readUrl();
    this.followLists();
    this.followTime();
    if (this.routeQueryParameter) this.beginSearchByAddress(this.routeQueryParameter);
    this.locateGuest();
  }

  ionViewWillLeave(): void {
    this.release();
  }

  ngOnDestroy(): void {
    if (this.pageInView()) this.release();
  }

  /** Applies the parameters of the URL. */
  protected readUrl(): void {
    const { product, query, actions, action = 'carryout' } = this.route.snapshot.params;
    const tab: string = actions ?? action;
    this.currentTab.set(tab === 'pickup' ? 'carryout' : tab);
    this.routeQueryParameter = query ?? '';
    this.searchTerm.set({ text: this.routeQueryParameter });
    if (this.inModalView()) return;
    this.seo.addSeoData(this.route);
    if (product) this.openProduct(product);
  }

  onHandoffChange(tab: string): void {
    const previous = this.currentTab();
    this.currentTab.set(tab);
    if (tab === 'delivery' && isForPickup(previous)) this.openDelivery();
    if (isForPickup(tab)) this.openPickup(tab, previous);
  }

  /** Handles a place chosen in the search box. */
  selectedLocationResult(place: GeocodeResult): void {
    this.resetDeliveryErrorFlags();
    if (isForPickup(this.currentTab())) {
      // Pass a copy. The search box passes `place` itself, and the facade doesn't search twice for one record.
      this.searches.begin(() => this.actions.setSearchLocation(new GeocodeResult(place)));
      this.onSubTabChange('nearby');
    } else if (this.currentTab() !== 'delivery') {
      this.beginSearchByAddress(place.address);
    } else if (place.parsedAddress?.isComplete()) {
      this.orders.begin(() => this.setupBasket(addressOf(place), place));
    } else {
      this.errorIncompleteDeliveryAddress.set(true);
    }
  }

  beginSearchByAddress(text: string): void {
    this.searches.begin(() => this.actions.getLocationsByAddress(text));
  }

  /** Starts an order with a saved address. */
  geocodeDeliveryAddress(address: UserDeliveryAddress): void {
    this.events.locationSearched(new LocationSearchedEvent({ term: 'delivery', orderType: 'delivery' }));
    this.resetDeliveryErrorFlags();
    this.orders.begin(() => this.setupBasket(address));
  }

  setSelectedSavedAddress(address: UserDeliveryAddress | null): void {
    this.addressToDeliverTo.set(address);
  }

  /** Starts an order at the first restaurant that accepts it. */
  async basketAttempt(stores: Candidates, address?: UserDeliveryAddress | null, mode?: HandoffMode): Promise<void> {
    const near = address && Array.isArray(stores) ? () => this.finder.getGeoCode(address, stores) : stores;
    try {
      await this.finder.basketAttempt(near, address, mode, this.product());
    } catch (failure) {
      if (failure === UNKNOWN_ADDRESS) this.errorIncompleteDeliveryAddress.set(true);
      else if (Array.isArray(failure) && failure.includes(CANNOT_DELIVER))
        this.errorCannotDeliverToThatAddress.set(true);
      else throw failure;
    }
  }

  selectLocation(location: Restaurant): void {
    this.selectedLocationId.set(location.id);
    this.events.storeViewed(new StoreViewedEvent({ location }));
  }

  resetDeliveryErrorFlags(): void {
    this.errorIncompleteDeliveryAddress.set(false);
    this.errorCannotDeliverToThatAddress.set(false);
  }

  /** Overridden by brands, because phones need a permission for the position. */
  protected async askForPermission(): Promise<void> {
    // Browsers ask by themselves.
  }

  hasChosenPlace(): boolean {
    return !!this.routeQueryParameter || !!this.finder.selectedGeolocationPositionSource.value;
  }

  protected loginReady(): void {
    this.loggedIn.set(true);
    loadMemberLists(this.actions);
  }

  /** Resets the page for the next visit, and removes the map. */
  protected release(): void {
    this.visit.end();
    this.resetDeliveryErrorFlags();
    this.pageInView.set(false);
    this.locations.set(null);
    this.previousLocations = null;
    this.unmountMap();
    this.actions.setMap(null);
    this.actions.clearLocations();
    this.finder.selectedGeolocationPositionSource.next(null);
  }

  private followLists(): void {
    const { visit, selectors, finder } = this;
    visit.follow(finder.position, (position) => (this.myLocation = position?.coords ?? null));
    visit.follow(finder.selectedGeolocationPosition, (place) => place && this.selectedLocationResult(place));
    visit.follow(selectors.activeDrawerLocation, (location) => this.activeDrawerLocation.set(location ?? null));
    visit.follow(selectors.selectedLocation, () => selectors.now().isOpen && this.actions.toggleLocationDrawer(false));
    visit.follow(selectors.searchLocations, (list) => this.showFound(list));
    visit.follow(selectors.favoriteLocations, (list) => this.show('favorites', list));
    visit.follow(selectors.authentication, (user) => this.receive(user));
    const recents = selectors.recent.pipe(switchMap((orders) => this.restaurantsOf(orders ?? [])));
    visit.follow(recents, (list) => this.show('recents', list));
  }

  private followTime(): void {
    const isSeen = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    this.visit.follow(merge(isSeen, this.resume), () => this.renewOldLists());
    const retries = CoreEnvironment.isKiosk ? interval(RETRY_INTERVAL) : this.retries;
    // Don't replace a list that the guest may be reading.
    this.visit.follow(retries, () => this.locations() || this.tryAgain());
  }

  /** Reloads outdated lists when the guest returns, because restaurants may have opened or closed since. */
  private renewOldLists(): void {
    if (!this.locations() || !isForPickup(this.currentTab()) || Date.now() - this.foundAt < MAX_LIST_AGE) return;
    if (this.hasChosenPlace()) this.searches.repeat();
    else this.locating.begin(() => this.searchNearGuest());
    if (this.loggedIn()) loadMemberLists(this.actions);
  }

  private showFound(list?: Restaurant[] | null): void {
    this.show('nearby', list);
    if (list) this.foundAt = Date.now();
    if (list?.length) this.visit.after(SECOND, () => this.loadLikelyMenu());
    if (list) this.visit.after(200, () => this.mapEnabled() && this.currentSubTab() === 'nearby' && this.focusMap());
  }

  /** Loads the menu of the marked restaurant into the response cache, so that it is there when the guest starts an order. */
  private loadLikelyMenu(): void {
    const likely = this.locations()?.find(({ id }) => id === this.selectedLocationId());
    if (likely) this.ordering.menu(likely).catch(() => undefined);
  }

  private show(subTab: SubTab, list?: Restaurant[] | null): void {
    this.lists[subTab].set(list ? [...list].sort(this.finder.distanceBetweenLocations) : null);
    if (list && subTab === this.currentSubTab()) this.updateAllLocations();
  }

  private receive(user?: User | null): void {
    if (!user) this.loggedIn.set(false);
    if (!user || this.inModalView()) this.onSubTabChange('nearby');
    else if (CoreEnvironment.loginRedirectToDashboard && !user.dashboardseen) {
      void this.router.navigate(['/order/dashboard']);
    } else this.loginReady();
  }

  /** Emits the restaurants without duplicates, as each is loaded. Skips those that fail. */
  private restaurantsOf(orders: Order[]): Observable<Restaurant[]> {
    const ids = [...new Set(orders.map(({ vendorid }) => vendorid))];
    const read = (id: number) => from(this.locationClient.location(id, { withMenu: false }));
    const answers = ids.map((id) => read(id).pipe(catchError(() => EMPTY)));
    return merge(...answers).pipe(
      filter((restaurant) => !!restaurant),
      scan((list, restaurant) => [...list, restaurant], [] as Restaurant[]),
      startWith([]),
    );
  }

  /** If a place was chosen, only asks for the permission, and doesn't wait for it. */
  private locateGuest(): void {
    const permission = this.askForPermission().catch(() => undefined);
    if (this.hasChosenPlace()) return;
    this.locating.begin(async () => {
      await this.visit.until(permission);
      if (!this.hasChosenPlace()) await this.locate();
    });
  }

  private openDelivery(): void {
    this.previousLocations = this.locations();
    this.regionOnly.set(false);
    this.searchTerm.set({ text: '' });
    this.resetDeliveryErrorFlags();
    this.onSubTabChange('nearby');
  }

  private openPickup(tab: string, previous: string): void {
    this.regionOnly.set(true);
    const list = this.previousLocations;
    this.previousLocations = null;
    if (previous === 'delivery' && list) {
      // Clears the list in the state. Otherwise finding the same restaurants again would emit nothing.
      this.actions.clearLocations();
      this.show('nearby', list);
      this.searchTerm.set({ text: '' }); // the text was a delivery address
    }
    if (tab === 'waitlist') this.onSubTabChange('nearby');
  }

  /** Starts an order at a restaurant that delivers to the address. Finds the place of a saved address first. */
  private async setupBasket(address: UserDeliveryAddress, place?: GeocodeResult): Promise<void> {
    const isMember = this.loggedIn();
    this.lastUserDeliveryAddress.set(address);
    await this.basketAttempt(async () => {
      const found = place ?? (await this.finder.placeOf(address));
      if (!found || (!place && !matchesAddress(found, address))) throw UNKNOWN_ADDRESS;
      const near = await this.finder.setupBasket(found, isMember, address);
      return this.finder.getGeoCode(near.address, near.locations);
    }, address);
  }

  /** Opens the product of a link at once if there is an order, else after an order was started. */
  private openProduct(slug: string): void {
    this.product.set(slug);
    const { basket, selectedMenu } = this.selectors.now();
    const restaurant = basket?.restaurant;
    const menu = restaurant?.menu ?? (selectedMenu?.restaurant?.id === restaurant?.id ? selectedMenu : null);
    if (!restaurant || !menu) return;
    const { productService } = this.finder;
    const home = productService.findProductCategoryById('slug', slug, menu);
    const category = home ?? productService.findCategoryById('slug', slug, menu);
    const path = [category?.slug, home && slug].filter((part) => part !== undefined);
    void this.router.navigate(['/location', restaurant.slug, 'menu', ...path], { replaceUrl: true });
  }
}
