import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, Directive, computed, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { switchMap } from 'rxjs';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { bodyOf } from '../facade/app-state-frame.base';
import { texts } from '../i18n/texts';
import { Category } from '../models/category.model';
import { firstServed } from '../models/menu-lookups';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { Restaurant } from '../models/restaurant.model';
import { BagMoveService } from '../product/bag-move.service';
import { CoreEnvironment } from '../settings/core-environment';
import { FailedMenu } from '../shell/global-menu.guard';
import { PageVisit, PageWork } from '../shell/page-visit';
import { ProductService } from '../shell/product.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductImpressionEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';

/**
 * First layer of `MenuPageBase`: the restaurant of the address, its menu and the category that shows.
 *
 * The page reads the store's own menu and never writes into it. What follows from the menu is computed, so a fresher menu or
 * another basket changes the page by itself.
 */
@Directive()
export abstract class MenuPageStateBase {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly actions = inject(AppStateActions);
  protected readonly productService = inject(ProductService);
  protected readonly events = inject(EventStateActions);
  protected readonly text = texts();
  private readonly bagMove = inject(BagMoveService);
  protected readonly logger = new Logger('MenuPage');
  protected readonly visit = new PageVisit();
  /** Fails when the restaurant can't be reached and there is nothing to show. */
  protected readonly menuLoad = new PageWork(this.visit, switchMap);

  readonly routeParams = signal<Params>(this.route.snapshot.params);
  readonly queryParams = toSignal(this.route.queryParams, { initialValue: this.route.snapshot.queryParams });
  /** A load that this page has begun still runs. */
  readonly retrievingLocation = this.menuLoad.isRunning;
  /** Set for an address that names no restaurant. */
  readonly loaded = signal(false);

  readonly basket = toSignal(this.selectors.basket);
  private readonly chosenLocation = toSignal(this.selectors.selectedLocation);
  private readonly chosenMenu = toSignal(this.selectors.selectedMenu);

  /** The chosen restaurant. Nothing as long as the page waits for another one. */
  readonly selectedLocation = computed<Restaurant | null>(() => {
    const location = this.chosenLocation() ?? null;
    return this.retrievingLocation() && location?.slug !== this.routeParams()['slug'] ? null : location;
  });
  readonly selectedMenu = computed<Menu | null>(() => {
    const menu = this.selectedLocation() && this.chosenMenu();
    return menu?.categories.length ? menu : null;
  });
  /** The restaurant has answered that it sells nothing. */
  readonly isMenuEmpty = computed(() => !!this.selectedLocation() && this.chosenMenu()?.categories.length === 0);
  /** The menu without what the basket's hand-off can't take. */
  readonly activeMenu = computed(() => this.setActiveMenu());
  readonly selectedCategory = computed<Category | null>(() => {
    const { category } = this.routeParams();
    return (category && this.productService.findCategoryById('slug', category, this.selectedMenu())) || null;
  });
  /** Those of the chosen category, or the top level when none is named. */
  readonly subCategories = computed<Category[]>(() =>
    this.routeParams()['category'] ? (this.selectedCategory()?.categories ?? []) : this.getFilteredCategories(),
  );
  readonly featuredProducts = computed<Product[]>(() => this.findFeaturedProducts());

  /** Counts how often the page has come into view. */
  protected readonly visits = signal(0);
  /** Changes when another category shows, but not when the same one arrives afresh. */
  private readonly choice = computed(() => this.selectedMenu() && (this.selectedCategory()?.slug ?? ''));
  private readonly address = toSignal(this.route.params, { initialValue: this.route.snapshot.params });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.end());
    // Both rest while another page covers this one, and look again when it comes back.
    effect(() => {
      this.visits();
      const params = this.address();
      untracked(() => void this.reload(params));
    });
    effect(() => {
      if (this.visits() && this.choice() !== null) untracked(() => this.selectCategory());
    });
  }

  abstract addSeoData(): void;
  abstract openProductModal(): void;
  /** Runs each time that a category has come into view. */
  protected abstract afterSelection(): void;

  /** Links elsewhere may have left word for the menu to open a product or a category. */
  ionViewWillEnter(): void {
    const { productRedirect, categoryRedirect, selectedLocation } = this.selectors.now();
    this.visits.update((count) => count + 1);
    const target = productRedirect ?? categoryRedirect;
    if (!target) return;
    if (productRedirect) this.actions.clearProductRedirect();
    else this.actions.clearCategoryRedirect();
    const path = [target.category_slug, productRedirect?.product_slug].filter((slug) => !!slug);
    void this.router.navigate(['/location', selectedLocation?.slug, 'menu', ...path]);
  }

  ionViewDidLeave(): void {
    this.visit.end();
  }

  /** Takes the parts of the address. What the store has of the restaurant shows at once, and is looked up again when it is old. */
  async reload(params: Params): Promise<void> {
    const isWaiting = this.retrievingLocation() && params['slug'] === this.routeParams()['slug'];
    this.routeParams.set(params);
    if (isWaiting) return;
    if (this.isHere(params['slug'])) await this.actions.refreshLocation().catch(() => undefined);
    else await this.loadMenu(params);
  }

  /** Brings the order to the restaurant of the address and fetches its menu. Done when that is over, well or not. */
  async loadMenu(params: Params): Promise<void> {
    if (!params['product']) this.actions.clearProduct();
    if (!params['slug']) return this.loaded.set(true);
    await new Promise<void>((done) => this.menuLoad.begin(() => this.arriveAt(params['slug']).finally(done)));
  }

  /** Shows the category of the address, or leads to one that is served when it names none that there is. */
  selectCategory(): void {
    const category = this.selectedCategory();
    if (!category && CoreEnvironment.redirectToFirstCategory && this.selectFirstCategory()) return;
    this.reportProducts(category);
    this.addSeoData();
    this.afterSelection();
    if (category && this.routeParams()['modal']) this.openProductModal();
  }

  /** False when there is none. The address without a category leaves the history: going back must not lead here again. */
  selectFirstCategory(): boolean {
    const first = firstServed(this.getFilteredCategories(), this.basket());
    if (!first?.slug) return false;
    const path = ['/location', this.selectedLocation()?.slug, 'menu', first.slug];
    void this.router.navigate(path, { replaceUrl: true, queryParamsHandling: 'preserve' });
    return true;
  }

  /** The categories among which the guest chooses. */
  getFilteredCategories(): Category[] {
    return this.selectedMenu()?.categories ?? [];
  }

  /** Products marked as featured, with whatever value. */
  findFeaturedProducts(): Product[] {
    const products = (this.selectedMenu()?.categories ?? []).flatMap((category) => category.products ?? []);
    return products.filter(({ metadata }) => metadata?.some(({ key }) => key === 'featured'));
  }

  setActiveMenu(): Menu | null {
    const menu = this.selectedMenu();
    if (!menu || !this.basket()) return menu;
    const copy = new Menu(menu);
    copy.categories = this.filterCategories(copy.categories);
    return copy;
  }

  /** Takes out of the page's own copy what is not to be had, and categories that are left without products. */
  filterCategories(categories: Category[]): Category[] {
    return categories.filter((category) => {
      category.products = this.filterProducts(category.products ?? []);
      return category.products.length > 0;
    });
  }

  filterProducts(products: Product[]): Product[] {
    const mode = this.basket()?.deliverymode;
    return products.filter((product) => !mode || !product.unavailablehandoffmodes?.includes(mode));
  }

  protected async fetchRestaurant(slug: string): Promise<void> {
    const { selectedLocation } = this.selectors.now();
    const answer =
      selectedLocation?.slug === slug
        ? await this.actions.getMenu(selectedLocation)
        : await this.actions.getLocation(slug);
    if (!answer) throw { message: 'This restaurant could not be found.' };
  }

  /** After a refusal the guest goes on to the menu of no restaurant in particular. Without a connection the page waits for another try. */
  protected async handleLoadFailure(failure: unknown): Promise<void> {
    const answer = bodyOf(failure);
    if (answer instanceof HttpErrorResponse) throw answer;
    await this.router.navigate(['/menu'], { replaceUrl: true, info: new FailedMenu(this.routeParams()['slug']) });
    void tellGuest(this.actions, {
      title: this.text('Error.something_wrong'),
      text: orderingFailure(answer).message,
    });
  }

  /** Whether order and menu are at this restaurant already. */
  protected isHere(slug: string): boolean {
    const { selectedLocation, selectedMenu, basket } = this.selectors.now();
    return !!selectedMenu && selectedLocation?.slug === slug && basket?.vendorid === selectedLocation.id;
  }

  private async arriveAt(slug: string): Promise<void> {
    try {
      await this.bagMove.goTo(slug, this.visit, () => this.fetchRestaurant(slug));
    } catch (failure) {
      this.logger.error('The menu could not be loaded', failure);
      await this.handleLoadFailure(failure);
    }
  }

  private reportProducts(category: Category | null): void {
    if (!category?.products?.length) return;
    const list = category.name;
    this.events.productImpression(
      category.products.map(
        (categoryProduct, position) => new ProductImpressionEvent({ categoryProduct, list, position }),
      ),
    );
  }
}
