/*
 * Turns the app's state and the router's events into signals that a header template can read.
 * State streams become signals once, at construction. Each router event closes the mobile menu,
 * and the end of a navigation goes on to `followPage`, which derives the page's flags and starts
 * or stops the timer that switches the welcome text. Only the global bar follows pages this way,
 * and the timer also ends when the component is destroyed.
 */
import { DestroyRef, Directive, NgZone, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, map } from 'rxjs';
import { askGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Basket } from '../models/basket.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { LogOut } from './log-out.service';
import { NO_HEADER, parameterOfAddress } from './no-header';

/**
 * The time between two switches, so the text is shown for 3 seconds and hidden for 3.
 */
const WELCOME_BACK_MS = 3000;
/**
 * Tested against the last segment of the address only, unlike the next pattern, which is tested
 * against the whole URL.
 */
const PAGES_WITH_START_ORDER = /faqs|contact-us|accessibility|fundraising|about-us|nutrition-calculator|allergen-info/;
const PAGES_WITH_BACK_BUTTON = /fund|settings|privacy|inbox|\/location|allergen-info|nutrition-calculator/;

/** The header's data about guest, order and page. The brand adds the template. */
@Directive()
export abstract class NavbarBase {
  /** `false` for a bar inside a page. */
  readonly globalComponent = input(true);

  protected readonly environment = CoreEnvironment;
  protected readonly router = inject(Router);
  protected readonly selectors = inject(AppStateSelectors);
  protected readonly actions = inject(AppStateActions);
  protected readonly logOut = inject(LogOut);
  private readonly zone = inject(NgZone);

  /**
   * `requireSync` throws unless the stream emits during subscription. In return, the signal has a
   * value from the start, and its type needs no extra `undefined`.
   */
  readonly authentication = toSignal(this.selectors.authentication, { requireSync: true });
  readonly basket = toSignal(this.selectors.basket, { requireSync: true });
  readonly selectedLocation = toSignal(this.selectors.selectedLocation, { requireSync: true });
  readonly punchhUser = toSignal(this.selectors.punchhUser, { requireSync: true });
  /**
   * Without `requireSync` this is `undefined` until a banner arrives. Later empty values are
   * filtered out, so the last banner stays.
   */
  readonly homepageBannerCMS = toSignal(this.selectors.homepageBanner.pipe(filter(Boolean)));
  /** `numItems` and `handoffModeLabel` keep their value if there is no new one, for example without a basket. */
  readonly numItems = toSignal(this.selectors.basket.pipe(map(countItems), filter(isDefined)), { initialValue: 0 });
  readonly handoffModeLabel = toSignal(this.selectors.basket.pipe(map(handoffLabel), filter(isDefined)), {
    initialValue: 'Ordering from',
  });

  readonly mobileMenuOpen = signal(false);
  readonly userIsSelectingLocation = signal(false);
  /** The last segment of the URL, with its slash and query. */
  readonly currentUrl = signal<string | null>(null);
  readonly showStartOrderButtons = signal(false);
  readonly showWelcomeBack = signal(true);
  readonly showWithProducts = signal(false);
  readonly noHeader = inject(NO_HEADER);

  private welcomeBackTimer?: ReturnType<typeof setInterval>;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      this.closeMobileMenu();
      // Compares the whole URL, so `/order` counts, but `/order/faqs` or `/order?a=1` doesn't.
      this.userIsSelectingLocation.set(['/', '/order', '/location'].includes(this.router.url));
      // `globalComponent` is read here and not in the constructor, because inputs aren't set yet
      // during construction.
      if (event instanceof NavigationEnd && this.globalComponent()) this.followPage(event.urlAfterRedirects);
    });
    inject(DestroyRef).onDestroy(() => this.killWelcomeBack());
  }

  toggleMobileMenu(): void {
    this.mobileMenuOpen.update((open) => !open);
  }

  closeMobileMenu(): void {
    this.mobileMenuOpen.set(false);
    const focused = document.activeElement as HTMLElement | null;
    // Keep the focus in a dialog, and in the field of index.html, because the guest may be typing there.
    if (!this.environment.isMobileApp && !focused?.closest('ion-modal, ion-alert, #outline')) focused?.blur();
  }

  killWelcomeBack(): void {
    clearInterval(this.welcomeBackTimer);
    this.welcomeBackTimer = undefined;
    // The timer may have stopped while the text was hidden, so it is shown again. Calling this
    // without a running timer is harmless.
    this.showWelcomeBack.set(true);
  }

  getParamValueQueryString(name: string): string | null {
    return parameterOfAddress(name);
  }

  determineBackButton(): boolean {
    const { url } = this.router;
    const isApp = !!(this.environment.isKiosk || this.environment.isMobileApp);
    // In the phone app, `/location` itself gets no button, but `/location/main/menu` does, because
    // the pattern finds `/location` in it.
    return isApp && url !== '/location' && PAGES_WITH_BACK_BUTTON.test(url);
  }

  async handleOnLogout(): Promise<void> {
    if (await this.askToLogOut()) await this.logOut.run();
  }

  protected askToLogOut(): Promise<boolean> {
    return askGuest(this.actions, {
      title: 'Log Out',
      text: 'Are you sure you want to log out?',
      button: 'Log Out',
      closeButton: 'Cancel',
      ionAlert: false,
    });
  }

  private followPage(address: string): void {
    // `/order/faqs` becomes `/faqs`, and `/` stays `/`.
    const page = address.slice(address.lastIndexOf('/'));
    const isHome = page === '/' || page === '/locations';
    this.currentUrl.set(page);
    this.showStartOrderButtons.set(isHome || PAGES_WITH_START_ORDER.test(page));
    if (!isHome) return this.killWelcomeBack();
    this.showWithProducts.set(true);
    // `??=` keeps the running timer if the guest goes from `/` to `/locations`; a second one could
    // no longer be cleared. Inside Angular's zone, an endless interval would keep the app from
    // becoming stable.
    this.welcomeBackTimer ??= this.zone.runOutsideAngular(() =>
      setInterval(() => this.showWelcomeBack.update((shown) => !shown), WELCOME_BACK_MS),
    );
  }
}

/**
 * Adds quantities, not products: two products with quantities 2 and 3 give 5. An empty basket
 * gives 0, which replaces the old number, whereas no basket gives `undefined`, which is filtered
 * out.
 */
function countItems(basket: Basket | null | undefined): number | undefined {
  return basket?.products.reduce((sum, { quantity }) => sum + quantity, 0);
}

function handoffLabel(basket: Basket | null | undefined): string | undefined {
  if (basket?.isPickup()) return 'Carryout from';
  return basket?.isDispatch() ? 'Delivery from' : undefined;
}

function isDefined<T>(value: T | undefined): value is T {
  return value !== undefined;
}
