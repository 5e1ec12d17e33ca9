import { Directive, NgZone, computed, effect, inject, untracked } from '@angular/core';
import { RouterStateSnapshot } from '@angular/router';
import { takeMenuLink } from '../facade/menu-link';
import { Category } from '../models/category.model';
import { firstShown, listedCategories } from '../models/menu-lookups';
import { Menu } from '../models/menu.model';
import { Product } from '../models/product.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ProductService } from '../shell/product.service';
import { EventStateActions } from '../state/event-state-actions.service';
import { ProductImpressionEvent } from '../state/event.models';
import { MenuArrivalBase } from './menu-arrival.base';

/** Second layer of `MenuPageBase`: the category that shows, and what is found in the menu. */
@Directive()
export abstract class MenuPageStateBase extends MenuArrivalBase {
  protected readonly productService = inject(ProductService);
  protected readonly events = inject(EventStateActions);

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

  /** Changes when the address of another category is reached, but not when the same one arrives afresh. */
  private readonly choice = computed(() => {
    const isAhead = this.routeParams()['category'] !== this.address()['category'];
    return isAhead ? null : this.selectedMenu() && (this.selectedCategory()?.slug ?? '');
  });
  private readonly zone = inject(NgZone);

  constructor() {
    super();
    // Rests while another page covers this one, and looks again when it comes back.
    effect(() => {
      if (this.visits() && this.choice() !== null) untracked(() => this.selectCategory());
    });
  }

  abstract addSeoData(): void;
  abstract openProductModal(): void;
  /** Runs each time that a category has come into view. */
  protected abstract afterSelection(): void;

  /** Links elsewhere may have left word for the menu to open a product or a category. */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const state = this.selectors.now();
    const link = takeMenuLink(state, this.actions);
    if (link) void this.router.navigate(['/location', state.selectedLocation?.slug, 'menu', ...link]);
  }

  /**
   * Asked by the router on its way to another address. Another category of this menu shows at once: what the router still has to
   * do, and all that listens to it, takes as long as drawing the food, and waits until that is on screen.
   */
  async turnAhead(next: RouterStateSnapshot): Promise<true> {
    let route = next.root;
    while (route.firstChild) route = route.firstChild;
    const { routeConfig, params } = route;
    if (routeConfig !== this.route.routeConfig || params['slug'] !== this.routeParams()['slug']) return true;
    const id = this.router.currentNavigation()?.id;
    this.routeParams.set(params);
    await this.zone.runOutsideAngular(nextFrame);
    // A second tap may have called the router off, and lead back to the category of the address.
    const isCalledOff = this.router.currentNavigation()?.id !== id;
    if (isCalledOff && this.routeParams() === params) this.routeParams.set(this.address());
    return true;
  }

  /** Shows the category of the address, or leads to one that is served when it names none that there is. */
  selectCategory(): void {
    const category = this.selectedCategory();
    if (!category && CoreEnvironment.redirectToFirstCategory && this.selectFirstCategory()) return;
    // The food first: none of this shows on the page.
    this.visit.after(0, () => {
      this.reportProducts(category);
      this.addSeoData();
      this.afterSelection();
      if (category && this.routeParams()['modal']) this.openProductModal();
    });
  }

  /** False when there is none. The address without a category leaves the history: going back must not lead here again. */
  selectFirstCategory(): boolean {
    const first = firstShown(this.selectedMenu(), this.basket());
    if (!first?.slug) return false;
    const path = ['/location', this.selectedLocation()?.slug, 'menu', first.slug];
    void this.router.navigate(path, { replaceUrl: true, queryParamsHandling: 'preserve' });
    return true;
  }

  /** The categories among which the guest chooses. */
  getFilteredCategories(): Category[] {
    return listedCategories(this.selectedMenu());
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

/** What changes now is on screen when the next frame begins. */
function nextFrame(): Promise<void> {
  return new Promise((begins) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(begins))));
}
