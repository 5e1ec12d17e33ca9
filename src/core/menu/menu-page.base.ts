/*
 * Adds to the inherited page state what a guest does on a menu: search, follow links with a
 * hand-off mode, refresh and open products. Effects in the constructor react to the selected
 * restaurant, menu and basket, for example by loading a global menu or applying the mode of a
 * link. `afterSelection` schedules the less urgent work of a visit, namely structured data, the
 * popover for an added product and analytics. Most other methods derive texts, links or images
 * from the current selection when they are called.
 */
import { DOCUMENT } from '@angular/common';
import { Directive, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Params } from '@angular/router';
import { filter, fromEvent } from 'rxjs';
import { loadMemberLists } from '../facade/member-lists';
import { DELIVERY_SEARCH_FROM_MENU } from '../handoff/delivery-search';
import { SharedComponentService } from '../handoff/shared-component.service';
import { Category } from '../models/category.model';
import { metadataValue } from '../models/menu-metadata';
import { MetadataEntry } from '../models/metadata.model';
import { Product } from '../models/product.model';
import { User } from '../models/user.model';
import { AvailabilityService } from '../restaurant-choice/availability.service';
import { CoreEnvironment } from '../settings/core-environment';
import { GlobalService } from '../shell/global.service';
import { NativeShellService } from '../shell/native-shell.service';
import { PopoverService } from '../shell/popover.service';
import { SeoService } from '../shell/seo.service';
import { orderingSiteOpener } from '../shell/site-opener';
import { waitTimeLabel } from '../shell/wait-time-label';
import { EventStateSelectors } from '../state/event-state-selectors.service';
import { MenuViewedEvent, ProductClickedEvent } from '../state/event.models';
import { FOOD_FIRST_MS } from './menu-arrival.base';
import { MenuPageStateBase } from './menu-page-state.base';
import { MenuSearch, groupByCategory, stripProds } from './menu-search';
import { MenuService } from './menu.service';

/**
 * Needs a scheme and at least one character after the slashes, so a relative path such as
 * "icons/soup.png" does not match. It has no global flag, so repeated tests do not depend on each
 * other.
 */
const WEB_ADDRESS = /(ftp|https?):\/\/\S/;

/** The menu page of a restaurant: reads the URL, sets SEO data, searches products. A brand draws it. */
@Directive()
export abstract class MenuPageBase extends MenuPageStateBase {
  readonly saved = input(false);
  readonly showDistance = input(true);
  readonly authentication = input<User | null>(null);

  protected readonly seo = inject(SeoService);
  protected readonly availability = inject(AvailabilityService);
  protected readonly global = inject(GlobalService);
  protected readonly popovers = inject(PopoverService);
  protected readonly shared = inject(SharedComponentService);
  protected readonly menus = inject(MenuService);
  private readonly shell = inject(NativeShellService);
  private readonly eventSelectors = inject(EventStateSelectors);
  private readonly document = inject(DOCUMENT);
  private readonly openSite = orderingSiteOpener();

  /** Whether `getRouterLink` returns URLs under "/menu", without a restaurant. */
  isGlobalMenu = false;
  /** The list name of featured products in analytics. */
  readonly context = ProductClickedEvent.FEATURED;
  /**
   * Compared as a part of metadata keys, so a longer key that contains it counts as well. The
   * values of such entries are searched like names.
   */
  protected readonly productFilterMetaKey: string = 'ordering-tag';
  protected readonly deliveryRoute: string = DELIVERY_SEARCH_FROM_MENU;
  /**
   * Must stay below `global`, because fields are initialised in the order in which they are
   * written.
   */
  readonly sliderConfig = this.global.getDefaultCarouselConfig(false);

  readonly globalMenu = toSignal(this.selectors.globalMenu);
  readonly loggedIn = signal(false);
  readonly isSidebarMenuActive = signal(false);
  /** Slug of the hovered category. */
  readonly hoveredCat = signal<string | null>(null);
  /**
   * Written by `togglePopover` and read by `presentPopover`, so it must be set before the popover
   * opens.
   */
  lastItem = '';

  /**
   * Must be created during construction, as `MenuSearch` ties itself to the injection context. The
   * scope is read when the search runs, not while the guest types, so a change of category during
   * the delay counts.
   */
  readonly search = new MenuSearch((term) => this.executeProductFilterSearch(term, this.searchScope()));

  /**
   * Empty without a basket and for modes that are neither pickup nor delivery.
   */
  readonly handoffModeLabel = computed(() => {
    const basket = this.basket();
    if (basket?.isPickup()) return `${this.text('Common.Labels.carryout_from')}:`;
    return basket?.isDelivery() ? `${this.text('Common.Labels.delivery_from')}:` : '';
  });

  constructor() {
    super();
    // Depends only on `isMenuEmpty`. Without `untracked`, signals that are read while loading
    // starts could trigger the request again. A failure is only logged and leaves the page usable.
    effect(() => {
      const report = (failure: unknown) => this.logger.error('The menu for all could not be loaded', failure);
      if (this.isMenuEmpty()) untracked(() => void this.fetchGlobalMenu().catch(report));
    });
    // The query is read only to run this again when it changes. The bag must belong to the
    // selected restaurant: with a bag of restaurant 2 at restaurant 1, the link waits until the
    // two agree. `currentNavigation` is a signal too, so the end of a navigation gives the link
    // another chance.
    effect(() => {
      this.queryParams();
      const isReady = this.selectedMenu() && this.basket()?.vendorid === this.selectedLocation()?.id;
      // Wait for a navigation to the first category, which keeps the query.
      if (isReady && !this.router.currentNavigation()) untracked(() => void this.followLink());
    });
    // Runs for each selected restaurant, so one that orders on another site opens it however it
    // was chosen.
    effect(() => {
      const elsewhere = this.selectedLocation()?.gorvel?.redirect;
      if (elsewhere) this.openSite(elsewhere);
    });
    // A tap on the toggle button also reaches the document. Without the exception it would close
    // the sidebar that the same tap has just opened. Taps inside the sidebar do close it.
    fromEvent<MouseEvent>(this.document, 'click')
      .pipe(
        filter(({ target }) => this.isSidebarMenuActive() && !(target as Element).closest('.sidebar-toggle-btn')),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.isSidebarMenuActive.set(false));
  }

  /** Sets the hand-off mode that a link requests, or opens the search for a delivery address. */
  async checkForHandoffParam({ mode, handoff }: Params): Promise<void> {
    const basket = this.basket();
    const takesCurbside = this.selectedLocation()?.supportscurbside;
    if (!basket) return;
    // `handoff` counts only if the settings allow it, in upper or lower case. `mode` is compared
    // exactly and does not need the setting: "handoff=Curbside" can match, "mode=Curbside" cannot.
    const wanted = CoreEnvironment.canCheckForHandoffParam ? String(handoff ?? '').toLowerCase() : '';
    if (mode === 'curbside' || wanted === 'curbside') {
      // A restaurant without curbside keeps the current mode. The branch is still taken, so
      // "mode=curbside&handoff=pickup" does not fall back to pickup.
      if (takesCurbside && !basket.isCurbside()) await this.actions.makeCurbside();
    } else if (wanted === 'pickup') {
      if (!basket.isInStorePickup()) await this.actions.makePickup();
    } else if ((wanted === 'delivery' || wanted === 'dispatch') && !basket.isDelivery()) {
      // The basket keeps its mode here, since delivery needs an address that the guest has yet to
      // enter.
      await this.router.navigateByUrl(this.deliveryRoute);
    }
  }

  /** Shows once that a product was added to the bag. */
  togglePopover(item: string | null): void {
    this.lastItem = item ?? '';
    if (this.availability.lastItemAdded === null) return;
    // Cleared before the popover opens, so that the next visit returns above and does not show it
    // again.
    this.availability.lastItemAdded = null;
    void this.presentPopover();
  }

  async presentPopover(): Promise<void> {
    const message = `Added ${this.lastItem} to your bag.`;
    await this.popovers.presentPopover(null, 'Item Added to Bag', message, 'cart');
  }

  /** Reports the opened menu once per app start. */
  fireMenuViewedEvent(): void {
    const { basket, selectedLocation } = this.selectors.now();
    // A visit without a basket reports nothing and leaves `menuViewed` unset, so a later visit can
    // still report.
    if (!basket || this.eventSelectors.now().menuViewed) return;
    const locationName = selectedLocation?.name;
    this.events.menuViewed(new MenuViewedEvent({ handoffMode: basket.deliverymode, locationName }));
  }

  /** Loads the global menu, for brands that show it instead of an empty one. */
  async fetchGlobalMenu(): Promise<void> {
    await this.actions.getGlobalMenu();
  }

  addSeoData(): void {
    const { vendorName, seoKeywords } = CoreEnvironment;
    const category = this.selectedCategory();
    const { name, state } = this.selectedLocation() ?? {};
    // The keywords follow the level of the page: product names within a category, otherwise the
    // names of the categories.
    const names = category ? this.getProductNames() : this.getCategoriesNames();
    this.seo.setCustomMetaData({
      title: category ? `${category.name} | ${vendorName}` : `Menu at ${name}, ${state} | Order Online | ${vendorName}`,
      description: category ? `Order ${category.name}` : '',
      keywords: `${seoKeywords}, ${names.join(', ')}`,
      robots: '',
    });
  }

  setMenuSchema(): void {
    const [location, menu] = [this.selectedLocation(), this.selectedMenu()];
    // The schema is `null` if the settings do not ask for one. It is passed on regardless, and
    // then nothing is added to the document.
    if (location && menu) this.menus.loadMenuSchemaToDOM(this.menus.getDefaultMenuSeoSchema(location, menu));
  }

  /** Overridden by brands that have a product dialog. By default, opens nothing. */
  openProductModal(): void {
    // Looks only in the selected category, so the slug of a product from another one finds
    // nothing.
    const product = this.selectedCategory()?.products.find(({ slug }) => slug === this.routeParams()['product']);
    const [location, menu] = [this.selectedLocation(), this.selectedMenu()];
    if (location && menu && product) void this.menus.openProductModal(location, menu, product);
  }

  getRouterLink(category?: Category, product?: Product): string {
    const menu = this.isGlobalMenu ? '/menu' : `/location/${this.selectedLocation()?.slug}/menu`;
    // A product without its category is dropped, as its slug would otherwise stand in the place of
    // a category. With both, the result is for example "/location/main/menu/soups/tomato".
    return [menu, category?.slug, category && product?.slug].filter((part) => part).join('/');
  }

  /** When the food is ready. */
  getTimeLabel(): string | null {
    const basket = this.basket();
    if (!basket) return null;
    // The guest wants a later time but has not chosen one, so there is nothing to calculate yet.
    // This must come before the general case at the end.
    if (basket.inLaterMode() && !basket.timewanted) return '---';
    if (basket.inASAPMode() && !CoreEnvironment.showTimeReadyRange) return 'ASAP';
    return waitTimeLabel(basket)[1];
  }

  /** Searches all listed categories, or only the one with the name of `category`. */
  async executeProductFilterSearch(term: string, category?: Category | null): Promise<Product[][] | null> {
    // `null` means that there was no search, while an empty list means that nothing was found. A
    // view can tell the two apart.
    if (!term.trim()) return null;
    // Compares names, not ids, so categories that share a name are searched together.
    const searched = this.getFilteredCategories().filter(({ name }) => !category || name === category.name);
    const found = searched.flatMap((entry) => stripProds(term, entry, this.productFilterMetaKey));
    // Hits in one category form a single list. Otherwise they are grouped, and no hits give an
    // empty list.
    return category && found.length ? [found] : groupByCategory(found);
  }

  /** Reloads the menu. Completes the refresher even after a failure. */
  async doRefresh(refresher?: { complete(): unknown }): Promise<void> {
    const location = this.selectedLocation();
    try {
      if (location) await this.actions.getMenu(location);
    } catch (failure) {
      this.logger.error('The menu could not be refreshed', failure);
    }
    refresher?.complete();
  }

  getRandomizedProducts(): Product[] {
    const menu = this.selectedMenu();
    return menu ? this.menus.getRandomizedProducts(menu, this.selectedCategory()) : [];
  }

  async showTimeModeSelection(): Promise<void> {
    // A rejection is swallowed, so callers cannot tell whether a time was chosen.
    await this.shared.showTimeModeSelection().catch(() => undefined);
  }

  /**
   * Returns `null` if the item has no metadata at all, but `undefined` if it has some without this
   * key.
   */
  findMetadataValue(key: string, item: { metadata?: MetadataEntry[] | null }): MetadataEntry | null | undefined {
    return item.metadata ? item.metadata.find((entry) => entry.key === key) : null;
  }

  findNutritionalIcons(item: Product): (string | undefined)[] {
    return this.productService.findNutritionalIcons(item);
  }

  getCategoriesNames(): string[] {
    return (this.selectedMenu()?.categories ?? []).map(({ name }) => name);
  }

  getProductNames(): string[] {
    return (this.selectedCategory()?.products ?? []).map(({ name }) => name);
  }

  /** Returns the class names, with a leading space, if this route is open. */
  isActive(commands: unknown[], classNames: string | string[], exact = false): string {
    // With "subset", a link to the menu also counts as open on the page of a category below it.
    // With "exact", path and query must both be equal.
    const paths = exact ? 'exact' : 'subset';
    const options = { paths, queryParams: paths, fragment: 'ignored', matrixParams: 'ignored' } as const;
    const isOpen = this.router.isActive(this.router.createUrlTree(commands), options);
    return isOpen ? ` ${[classNames].flat().join(' ')}` : '';
  }

  isHovered({ slug }: Category): boolean {
    return slug === this.hoveredCat();
  }

  loginReady(): void {
    this.loggedIn.set(true);
    loadMemberLists(this.actions);
  }

  /** Opens directions to the restaurant. */
  externalSite(): void {
    const { directionsURL } = this.selectedLocation() ?? {};
    if (directionsURL) this.shell.launchBrowser(directionsURL);
  }

  protected override afterSelection(): void {
    // The name is read when the timer fires, not when it is set. A product that was announced in
    // the meantime is therefore not announced twice.
    this.visit.after(FOOD_FIRST_MS, () => {
      this.setMenuSchema();
      this.togglePopover(this.availability.lastItemAdded);
    });
    this.visit.after(1000, () => this.fireMenuViewedEvent());
  }

  /** Limits searches to this category. */
  protected searchScope(): Category | null {
    return this.selectedCategory();
  }

  /**
   * Removes the hand-off mode from the URL, then applies it. Otherwise Back or a reload would override a later choice
   * of the guest.
   */
  private async followLink(): Promise<void> {
    // Starts from the full current URL, so path, fragment and other parameters survive:
    // "?mode=curbside&x=1" becomes "?x=1".
    const address = this.router.parseUrl(this.router.url);
    const { mode, handoff, ...others } = address.queryParams;
    // Also ends the cycle: the navigation below changes the query, which runs the effect again,
    // and that run stops here.
    if (!mode && !handoff) return;
    address.queryParams = others;
    try {
      // The result is false if the navigation was cancelled, and then the mode is not applied.
      // Replacing the history entry keeps the old address out of reach of Back.
      if (await this.router.navigateByUrl(address, { replaceUrl: true })) {
        await this.checkForHandoffParam({ mode, handoff });
      }
    } catch (failure) {
      this.logger.error('The wish of a link could not be followed', failure);
    }
  }

  // For other brands.

  getIconFromMeta(category: Category) {
    if (!CoreEnvironment.supportsDynamicIcons || !category.metadata) {
      return { active: null, inactive: null, isActiveCat: false };
    }
    const icon = (key: string) => {
      const value = metadataValue(category, key);
      // Values that are no web address are treated like missing ones, so the caller gets a
      // complete address or `null`.
      return value && WEB_ADDRESS.test(value) ? value : null;
    };
    // Compares whole parts of the URL. "/location/main/menu/soups?x=1" contains "soups", but a
    // category with the slug "soup" is not active there.
    const isActiveCat = this.router.url.split(/[/?#]/).includes(category.slug);
    return { active: icon('icon-active'), inactive: icon('icon-inactive'), isActiveCat };
  }

  getCategoryImage(): string {
    // Without a file of its own, a category gets the image from the settings or, if there is none,
    // an empty string.
    const file = this.selectedCategory()?.imagefilename;
    return file ? `${this.selectedMenu()?.imagepath}${file}` : (CoreEnvironment.emptyCategoryImage ?? '');
  }

  getAllProductNames(): string[] {
    return (this.selectedMenu()?.categories ?? []).flatMap(({ products }) => products.map(({ name }) => name));
  }

  toggleSidebarMenu(): void {
    this.isSidebarMenuActive.update((isOpen) => !isOpen);
  }

  shouldShowDistance(): boolean {
    const distance = this.selectedLocation()?.distance;
    // A distance of 0 counts as unknown and is not shown. The limit is exclusive: 19.9 is shown,
    // 20 is not.
    return this.showDistance() && !!distance && distance < 20;
  }
}
