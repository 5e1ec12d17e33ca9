import { Directive, OnDestroy, OnInit, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { distinctUntilChanged, switchMap } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';
import { isOver } from '../models/order-status';
import { CoreEnvironment } from '../settings/core-environment';
import { DashboardService } from '../shell/dashboard.service';
import { PageVisit, PageWork } from '../shell/page-visit';
import { SeoService } from '../shell/seo.service';
import { SlidesAdapter } from '../shell/slides.adapter';
import { SlideOptions, SlidesComponent } from '../shell/slides.component';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { OrderService } from './order.service';
import { Tab } from './recent-orders.models';
import { RecentService } from './recent.service';

/** Longer lists are reduced to the newest five. */
const MOST_ORDERS = 6;

/** The page with the member's recent and favourite orders. Loads them on each visit. */
@Directive()
export abstract class RecentOrdersPageBase implements OnInit, OnDestroy {
  protected readonly environment = CoreEnvironment;
  protected readonly actions = inject(AppStateActions);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly platform = inject(Platform);
  protected readonly router = inject(Router);
  private readonly orders = inject(OrderService);
  private readonly recents = inject(RecentService);
  private readonly dashboard = inject(DashboardService);
  private readonly seo = inject(SeoService);
  private readonly route = inject(ActivatedRoute);
  private readonly text = texts('Common.Labels');
  private readonly visit = new PageVisit();

  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  readonly selectedLocation = toSignal(this.selectors.selectedLocation, { requireSync: true });
  readonly selectedMenu = toSignal(this.selectors.selectedMenu, { requireSync: true });
  private readonly recent = toSignal(this.selectors.recent, { requireSync: true });

  /** Missing until loaded, like the favourites. */
  readonly recentOrders = computed(() => {
    const orders = this.recent();
    return orders && orders.length > MOST_ORDERS ? orders.slice(0, 5) : this.recents.checkOldestSupportedDay(orders);
  });
  readonly favoriteOrders = toSignal(this.selectors.favoriteOrders, { requireSync: true });
  /** Loads both lists. After a failure, the previous data remains. */
  readonly loading = new PageWork(this.visit, switchMap);

  readonly isDashboard = !!this.route.snapshot.data['isDashboard'];
  readonly greeting = signal(this.text('Welcome'));

  // Tabs over a carousel, for brands that have them.
  readonly startingTab = this.getStartingTab();
  private readonly tab = signal('recents');
  readonly tabs = computed<Tab[]>(() => [
    { id: 'recents', label: this.text('Recents'), selected: this.tab() === 'recents' },
    { id: 'favorites', label: this.text('Favorites'), selected: this.tab() === 'favorites' },
  ]);
  readonly currentTab = computed(() => this.tabs().find(({ selected }) => selected));
  readonly slideOpts: SlideOptions = { allowTouchMove: !!CoreEnvironment.isMobileApp || this.platform.is('mobileweb') };
  private readonly carousel = viewChild(SlidesComponent);
  protected readonly swiper = computed(() => this.carousel() && new SlidesAdapter(this.carousel()));

  ngOnInit(): void {
    if (this.isDashboard) this.actions.setDashboardSeen();
  }

  ionViewWillEnter(): void {
    this.visit.begin();
    this.seo.addSeoData(this.route);
    const member = this.selectors.authentication.pipe(
      distinctUntilChanged((one, other) => one?.emailaddress === other?.emailaddress),
    );
    this.visit.follow(member, (user) => {
      if (!user) this.rejectGuest();
      this.greeting.set(this.getGreeting());
      const isUnderWay = this.recentOrders()?.some((order) => !isOver(order));
      this.loading.begin(() => this.load(!!isUnderWay));
    });
  }

  ionViewDidEnter(): void {
    this.onTabChange(this.startingTab);
  }

  ionViewWillLeave(): void {
    this.visit.end();
  }

  ngOnDestroy(): void {
    this.visit.end();
  }

  /** Completes the refresher after success or failure. */
  doRefresh(refresher?: { complete(): unknown }): void {
    this.greeting.set(this.getGreeting());
    this.loading.begin(() => this.load(true).finally(() => refresher?.complete()));
  }

  getGreeting(): string {
    return this.dashboard.getGreeting();
  }

  onTabChange(id: string): void {
    const index = this.tabs().findIndex((tab) => tab.id === id);
    if (index < 0 || !this.swiper()) return;
    this.tab.set(id);
    void this.swiper()?.slideTo(index);
  }

  async slideChanged(): Promise<void> {
    const index = await this.swiper()?.getActiveIndex();
    const tab = this.tabs()[index ?? -1];
    if (tab) this.onTabChange(tab.id);
  }

  protected getStartingTab(): string {
    const page = this.router.url.split(/[?#]/)[0].split('/').at(-1);
    return page || (CoreEnvironment.isMobileApp ? 'rewards' : 'recents');
  }

  /** Leaves the page. Overridden by brands whose page has content for guests. */
  protected rejectGuest(): void {
    void this.router.navigateByUrl('/');
  }

  /** Loads the member's lists; `force` ignores the cache. Rejects if one of them fails. */
  protected async load(force: boolean): Promise<void> {
    const isComplete = await this.orders.doRefresh(force);
    // Preloads the menu for the next order. A failure doesn't matter.
    this.orders.fetchSelectedMenu(this.selectedLocation()).catch(() => undefined);
    if (!isComplete) throw new Error('Not all of the lists could be read.');
  }
}
