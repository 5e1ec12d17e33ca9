import { Directive, computed, effect, inject, untracked } from '@angular/core';
import { RouterStateSnapshot } from '@angular/router';
import { takeMenuLink } from '../facade/menu-link';
import { Category } from '../models/category.model';
import { initialCategory, listedCategories } from '../models/menu-lookups';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductImpressionEvent } from '../state/event.models';
import { nextFrame } from '../util/pause';
import { FOOD_FIRST_MS, MenuArrivalBase } from './menu-arrival.base';

/** Middle layer of `MenuPageBase`: the shown category, and lists from the menu. */
@Directive()
export abstract class MenuPageStateBase extends MenuArrivalBase {
  protected readonly productService = inject(ProductService);
  protected readonly events = inject(EventStateActions);

  /** The menu without products that the hand-off mode excludes. */
  readonly activeMenu = computed(() => this.setActiveMenu());
  readonly selectedCategory = computed<Category | null>(() => {
    const { category } = this.routeParams();
    return (category && this.productService.findCategoryById('slug', category, this.selectedMenu())) || null;
  });
  /** Sub-categories of the URL's category. Without a category in the URL, the listed ones of the menu. */
  readonly subCategories = computed<Category[]>(() =>
    this.routeParams()['category'] ? (this.selectedCategory()?.categories ?? []) : this.getFilteredCategories(),
  );
  readonly featuredProducts = computed<Product[]>(() => this.findFeaturedProducts());

  /** Slug of the opened category, or an empty text. `null` until the router has reached it and the menu is loaded. */
  private readonly openedCategory = computed(() => {
    const isAhead = this.routeParams()['category'] !== this.address()['category'];
    return isAhead ? null : this.selectedMenu() && (this.selectedCategory()?.slug ?? '');
  });

  constructor() {
    super();
    // Runs for each new category and visit, but not while the page is hidden.
    effect(() => {
      if (this.visitCount() && this.openedCategory() !== null) untracked(() => this.selectCategory());
    });
  }

  abstract addSeoData(): void;
  abstract openProductModal(): void;
  /** Called on each visit and after each change of the category, but not before a redirect to the first category. */
  protected abstract afterSelection(): void;

  /** Opens the category or product that was requested when the order started, if any. */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const state = this.selectors.now();
    const link = takeMenuLink(state, this.actions);
    if (link) void this.router.navigate(['/location', state.selectedLocation?.slug, 'menu', ...link]);
  }

  /**
   * Called by the router (`canDeactivate`). Shows another category of this menu first, and lets the router continue
   * after that frame.
   */
  async showCategoryEarly(next: RouterStateSnapshot): Promise<true> {
    let route = next.root;
    while (route.firstChild) route = route.firstChild;
    const { routeConfig, params } = route;
    if (routeConfig !== this.route.routeConfig || params['slug'] !== this.routeParams()['slug']) return true;
    const id = this.router.currentNavigation()?.id;
    this.routeParams.set(params);
    await this.zone.runOutsideAngular(nextFrame);
    // If a second tap has cancelled the navigation, show the category of the URL again.
    const isCalledOff = this.router.currentNavigation()?.id !== id;
    if (isCalledOff && this.routeParams() === params) this.routeParams.set(this.address());
    return true;
  }

  /** Handles the category in the URL. If there is none, opens the first one if `redirectToFirstCategory` is set. */
  selectCategory(): void {
    const category = this.selectedCategory();
    if (!category && CoreEnvironment.redirectToFirstCategory && this.selectFirstCategory()) return;
    this.visit.after(0, () => {
      this.afterSelection();
      if (category && this.routeParams()['modal']) this.openProductModal();
    });
    this.visit.after(FOOD_FIRST_MS, () => {
      this.reportProducts(category);
      this.addSeoData();
    });
  }

  /**
   * Opens the first category; returns `false` if there is none. Replaces the history entry, otherwise Back would open
   * this URL and redirect again.
   */
  selectFirstCategory(): boolean {
    const first = initialCategory(this.selectedMenu(), this.basket());
    if (!first?.slug) return false;
    const path = ['/location', this.selectedLocation()?.slug, 'menu', first.slug];
    void this.router.navigate(path, { replaceUrl: true, queryParamsHandling: 'preserve' });
    return true;
  }

  /** The categories in the menu's navigation. */
  getFilteredCategories(): Category[] {
    return listedCategories(this.selectedMenu());
  }

  /** Products with the metadata key "featured", any value. */
  findFeaturedProducts(): Product[] {
    const products = (this.selectedMenu()?.categories ?? []).flatMap((category) => category.products);
    return products.filter(({ metadata }) => metadata?.some(({ key }) => key === 'featured'));
  }

  setActiveMenu(): Menu | null {
    const menu = this.selectedMenu();
    if (!menu || !this.basket()) return menu;
    const copy = new Menu(menu);
    copy.categories = this.filterCategories(copy.categories);
    return copy;
  }

  /** Removes products that the hand-off mode excludes, then categories without own products. Changes the given copy. */
  filterCategories(categories: Category[]): Category[] {
    return categories.filter((category) => {
      category.products = this.filterProducts(category.products);
      return category.products.length > 0;
    });
  }

  filterProducts(products: Product[]): Product[] {
    const mode = this.basket()?.deliverymode;
    return products.filter((product) => !mode || !product.unavailablehandoffmodes?.includes(mode));
  }

  private reportProducts(category: Category | null): void {
    if (!category?.products.length) return;
    const list = category.name;
    this.events.productImpression(
      category.products.map(
        (categoryProduct, position) => new ProductImpressionEvent({ categoryProduct, list, position }),
      ),
    );
  }
}
