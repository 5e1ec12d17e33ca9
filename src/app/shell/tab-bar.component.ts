import { Component, computed, inject, linkedSignal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterLink } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { filter, from, map } from 'rxjs';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { initialCategory } from '../../core/models/menu-lookups';
import { NO_HEADER } from '../../core/shell/no-header';
import { RemoteConfigService } from '../../core/shell/remote-config.service';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { PunchhHelperService } from '../shared/rewards/punchh-helper.service';
import { AppTab, GUEST_TABS, MEMBER_TABS, MEMBER_TABS_WITHOUT_CODE, tabEvent, tabOfAddress } from './app-tabs';

@Component({
  selector: 'app-tab-bar',
  templateUrl: './tab-bar.component.html',
  styleUrl: './tab-bar.component.css',
  imports: [Ga4EventDirective, RouterLink, SvgIconComponent],
})
export class TabBarComponent {
  private readonly router = inject(Router);
  private readonly selectors = inject(AppStateSelectors);
  private readonly localActions = inject(LocalAppStateActions);
  private readonly platform = inject(Platform);
  protected readonly tabEvent = tabEvent;

  readonly authentication = toSignal(this.selectors.authentication);
  private readonly basket = toSignal(this.selectors.basket);
  private readonly hasDrawer = !inject(NO_HEADER);
  private readonly inPilot = inject(PunchhHelperService).inPilot;
  readonly inStoreLoyaltyEnabled = toSignal(from(inject(RemoteConfigService).isInStoreLoyaltyEnabled()));

  /** Empty until the available tabs are known. */
  readonly tabs = computed<AppTab[]>(() => {
    const hasCode = this.inStoreLoyaltyEnabled();
    if (hasCode === undefined) return [];
    const memberTabs = hasCode ? MEMBER_TABS : MEMBER_TABS_WITHOUT_CODE;
    const tabs = this.authentication() && this.inPilot() ? memberTabs : GUEST_TABS;
    return this.hasDrawer ? tabs : tabs.filter((tab) => !opensDrawer(tab));
  });

  private readonly addresses = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd),
    map(({ urlAfterRedirects }) => urlAfterRedirects),
  );
  private readonly address = toSignal(this.addresses, { initialValue: this.router.url });
  /** The tab of the last page that has one. By default "home" on phones, otherwise "order". */
  private readonly pageTab = linkedSignal({
    source: this.tabs,
    computation: () => (this.router.navigated && tabOfAddress(this.router.url)) || (this.isPhone() ? 'home' : 'order'),
  });
  protected readonly isMenuOpen = toSignal(inject(LocalAppStateSelectors).navFlyoutOpen);
  /** "account" while the drawer is open. */
  readonly selectedTab = computed(() => (this.isMenuOpen() ? 'account' : this.pageTab()));

  /** The route of each tab; `null` if it opens the drawer. */
  protected readonly links = computed(() =>
    this.tabs().map((tab) => ({ tab, path: opensDrawer(tab) ? null : this.destination(tab) })),
  );

  constructor() {
    this.addresses.pipe(takeUntilDestroyed()).subscribe((address) => {
      const tab = tabOfAddress(address);
      if (tab) this.pageTab.set(tab);
    });
  }

  /** Opens the drawer, or selects the tab of the tapped link. */
  tabClick(tab: AppTab): void {
    this.localActions.setMobileMenuOpen(opensDrawer(tab));
    if (!opensDrawer(tab)) this.pageTab.set(tab.id);
  }

  private destination({ id, path }: AppTab): string[] {
    if (path === 'rewards' && !this.authentication()) return ['/rewards/program-details'];
    if (id !== 'order') return [path.startsWith('/') ? path : `/${path}`];
    return this.ownMenu() ?? [path];
  }

  /**
   * Returns the menu of the current order, if any. Returns `undefined` right after an order, because the guest hasn't
   * chosen the restaurant of the new, empty basket.
   */
  private ownMenu(): string[] | undefined {
    const basket = this.basket();
    const { slug, menu } = basket?.restaurant ?? {};
    const isPlaced = this.address().includes('confirmation') && basket?.isEmpty();
    if (!slug || isPlaced) return undefined;
    const category = initialCategory(menu, basket);
    return ['/location', slug, 'menu', ...(category ? [category.slug] : [])];
  }

  private isPhone(): boolean {
    return this.platform.is('ios') || this.platform.is('android');
  }
}

function opensDrawer({ path }: AppTab): boolean {
  return path === 'open-nav';
}
