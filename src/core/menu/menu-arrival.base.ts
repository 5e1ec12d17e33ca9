import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, Directive, computed, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { switchMap } from 'rxjs';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { bodyOf } from '../facade/app-state-frame.base';
import { texts } from '../i18n/texts';
import { Basket } from '../models/basket.model';
import { Menu } from '../models/menu.model';
import { Restaurant } from '../models/restaurant.model';
import { BagMoveService } from '../product/bag-move.service';
import { isAt } from '../product/is-at';
import { FailedMenu } from '../shell/global-menu.guard';
import { PageLeft, PageVisit, PageWork } from '../shell/page-visit';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { orderingFailure } from '../util/ordering-failure';

export type MenuTrouble = 'unreachable' | 'no-orders';

/**
 * First layer of all pages with a restaurant's menu: it brings the order to the restaurant of the address and fetches its menu.
 *
 * A page reads the store's own menu and never writes into it. What follows from the menu is computed, so a fresher menu or
 * another basket changes the page by itself.
 */
@Directive()
export abstract class MenuArrivalBase {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly actions = inject(AppStateActions);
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
  /** Why there is no menu to order from, once that is certain. */
  readonly trouble = computed<MenuTrouble | null>(() => {
    if (this.menuLoad.hasFailed()) return 'unreachable';
    const hasNoOrder = !!this.selectedMenu() && !this.basket() && !this.retrievingLocation();
    return this.isMenuEmpty() || hasNoOrder ? 'no-orders' : null;
  });

  /** Counts how often the page has come into view. */
  protected readonly visits = signal(0);
  protected readonly address = toSignal(this.route.params, { initialValue: this.route.snapshot.params });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.end());
    // Rests while another page covers this one, and looks again when it comes back.
    effect(() => {
      this.visits();
      const params = this.address();
      untracked(() => void this.reload(params));
    });
  }

  ionViewWillEnter(): void {
    this.visits.update((count) => count + 1);
    this.visit.follow(this.actions.basketEnded, (basket) => this.beginAnew(basket));
  }

  ionViewDidLeave(): void {
    this.visit.end();
  }

  /** Takes the parts of the address. What the store has of the restaurant shows at once, and is looked up again when it is old. */
  async reload(params: Params): Promise<void> {
    const isWaiting = this.retrievingLocation() && params['slug'] === this.routeParams()['slug'];
    this.routeParams.set(params);
    if (isWaiting) return;
    if (isAt(this.selectors.now(), params['slug'])) await this.actions.refreshLocation().catch(() => undefined);
    else await this.loadMenu(params);
  }

  /** Brings the order to the restaurant of the address and fetches its menu. Done when that is over, well or not. */
  async loadMenu(params: Params): Promise<void> {
    if (!params['product']) this.actions.clearProduct();
    if (!params['slug']) return this.loaded.set(true);
    await new Promise<void>((done) => this.menuLoad.begin(() => this.arriveAt(params['slug']).finally(done)));
  }

  protected async fetchRestaurant(slug: string): Promise<void> {
    const { selectedLocation, basket } = this.selectors.now();
    // Whoever looks a restaurant up gets a bag there.
    const answer =
      basket && selectedLocation?.slug === slug
        ? await this.actions.getMenu(selectedLocation)
        : await this.actions.getLocation(slug);
    if (!answer) throw new Error('This restaurant could not be found.');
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

  /** A guest who was away for hours finds the menu as she left it. What was in her bag she has to add again. */
  private async beginAnew(ended: Basket): Promise<void> {
    await this.loadMenu(this.routeParams());
    if (!ended.isFilled() || !this.selectors.now().basket) return;
    const text = "Your bag was kept for a few hours only. It's empty now: please add your items again.";
    void tellGuest(this.actions, { title: 'Your Bag', text });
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
