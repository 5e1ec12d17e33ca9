import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, Directive, NgZone, computed, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { merge, switchMap } from 'rxjs';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { bodyOf } from '../facade/app-state-frame.base';
import { OrdersUnderWay } from '../facade/orders-under-way.service';
import { texts } from '../i18n/texts';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { BagMoveService } from '../restaurant-choice/bag-move.service';
import { hasOrderAt } from '../restaurant-choice/has-order-at';
import { FailedMenu } from '../shell/global-menu.guard';
import { PageLeft, PageVisit, PageWork } from '../shell/page-visit';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { pause } from '../util/pause';
import { orderingFailure } from '../util/ordering-failure';

/** Milliseconds in which a new page or category only shows its first food. Other steps begin later. */
export const FOOD_FIRST_MS = 300;

export type MenuTrouble = 'unreachable' | 'no-orders';

/**
 * Base of pages that show a restaurant's menu. Moves the order to the restaurant in the URL and loads its menu.
 *
 * Pages compute what they show from the state, and never edit its menu. So a new menu or basket updates the page
 * automatically.
 */
@Directive()
export abstract class MenuArrivalBase {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly actions = inject(AppStateActions);
  protected readonly text = texts();
  protected readonly zone = inject(NgZone);
  private readonly bagMove = inject(BagMoveService);
  private readonly orders = inject(OrdersUnderWay);
  protected readonly logger = new Logger('MenuPage');
  protected readonly visit = new PageVisit();
  /** Fails if there is no response. After another failure, redirects to "/menu" instead. */
  protected readonly menuLoad = new PageWork(this.visit, switchMap);

  readonly routeParams = signal<Params>(this.route.snapshot.params);
  readonly queryParams = toSignal(this.route.queryParams, { initialValue: this.route.snapshot.queryParams });
  /** Whether this page is loading a restaurant. */
  readonly retrievingLocation = this.menuLoad.isRunning;
  /** Whether the page was opened without a restaurant in the URL. */
  readonly loaded = signal(false);

  readonly basket = toSignal(this.selectors.basket);
  private readonly chosenLocation = toSignal(this.selectors.selectedLocation);
  private readonly chosenMenu = toSignal(this.selectors.selectedMenu);

  /**
   * The chosen restaurant. `null` until the one in the URL is chosen, also after a failure, and until the items in the
   * bag have moved there. Otherwise the guest or a redirect could open a second page, which would start a second move.
   */
  readonly selectedLocation = computed<Restaurant | null>(() => {
    const [location, basket] = [this.chosenLocation() ?? null, this.basket()];
    if (!this.retrievingLocation() && !this.menuLoad.hasFailed()) return location;
    const isMoving = basket?.isFilled() && basket.vendorid !== location?.id;
    return isMoving || location?.slug !== this.routeParams()['slug'] ? null : location;
  });
  readonly selectedMenu = computed<Menu | null>(() => {
    const menu = this.selectedLocation() && this.chosenMenu();
    return menu?.categories.length ? menu : null;
  });
  /** Whether the restaurant's menu is loaded, but empty. */
  readonly isMenuEmpty = computed(() => !!this.selectedLocation() && this.chosenMenu()?.categories.length === 0);
  /** Why the page has no menu to order from, or `null`. */
  readonly trouble = computed<MenuTrouble | null>(() => {
    if (this.menuLoad.hasFailed()) return 'unreachable';
    const hasNoOrder = !!this.selectedMenu() && !this.basket() && !this.retrievingLocation();
    return this.isMenuEmpty() || hasNoOrder ? 'no-orders' : null;
  });

  /** How often the page was entered. */
  protected readonly visitCount = signal(0);
  protected readonly address = toSignal(this.route.params, { initialValue: this.route.snapshot.params });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.end());
    // Runs when the URL changes and on each visit, but not while the page is hidden.
    effect(() => {
      this.visitCount();
      const params = this.address();
      this.visit.begin();
      untracked(() => void this.reload(params));
    });
  }

  ionViewWillEnter(): void {
    this.visitCount.update((count) => count + 1);
    // The basket may have expired or become an order. Then `loadMenu` creates a new one.
    const endings = merge(this.actions.basketEnded, this.orders.found);
    this.visit.follow(endings, () => this.loadMenu(this.routeParams()));
  }

  ionViewDidLeave(): void {
    this.visit.end();
  }

  /** Shows the restaurant in the URL. If the state has its menu and basket, only refreshes outdated data. */
  async reload(params: Params): Promise<void> {
    const isWaiting = this.retrievingLocation() && params['slug'] === this.routeParams()['slug'];
    this.routeParams.set(params);
    if (isWaiting) return;
    if (!hasOrderAt(this.selectors.now(), params['slug'])) return this.loadMenu(params);
    await this.zone.runOutsideAngular(() => pause(FOOD_FIRST_MS));
    await this.actions.refreshLocation().catch(() => undefined);
  }

  /** Moves the order to the restaurant in the URL and loads its menu. Also resolves after a failure. */
  async loadMenu(params: Params): Promise<void> {
    if (!params['product']) this.actions.clearProduct();
    if (!params['slug']) return this.loaded.set(true);
    await new Promise<void>((done) => this.menuLoad.begin(() => this.arriveAt(params['slug']).finally(done)));
  }

  protected async fetchRestaurant(slug: string): Promise<void> {
    const { selectedLocation, basket } = this.selectors.now();
    // `getLocation` also provides a basket at the restaurant.
    const answer =
      basket && selectedLocation?.slug === slug
        ? await this.actions.getMenu(selectedLocation)
        : await this.actions.getLocation(slug);
    if (!answer) throw new Error('This restaurant could not be found.');
  }

  /** Without a response, rethrows the failure, so that the page offers a retry. Otherwise, redirects to "/menu". */
  protected async handleLoadFailure(failure: unknown): Promise<void> {
    const answer = bodyOf(failure);
    if (answer instanceof HttpErrorResponse) throw answer;
    await this.router.navigate(['/menu'], { replaceUrl: true, info: new FailedMenu(this.routeParams()['slug']) });
    void tellGuest(this.actions, {
      title: this.text('Error.something_wrong'),
      text: orderingFailure(answer).message,
    });
  }

  private async arriveAt(slug: string): Promise<void> {
    try {
      await this.bagMove.goTo(slug, this.visit, () => this.fetchRestaurant(slug));
    } catch (failure) {
      if (failure instanceof PageLeft) throw failure;
      this.logger.error('The menu could not be loaded', failure);
      await this.handleLoadFailure(failure);
    }
  }
}
