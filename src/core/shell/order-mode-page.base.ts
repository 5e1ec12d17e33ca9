/*
 * Runs the slides that introduce the phone app, and keeps dots, arrows and swipe directions in
 * step with the active slide. `constructPage` reads the stored state at construction and again on
 * each entry. An effect wraps the carousel in an adapter as soon as the view has one; until then,
 * the calls that move or lock slides are skipped. Leaving the page stores the introduction as
 * completed and then requests the loyalty headers.
 */
import { Directive, effect, inject, viewChildren } from '@angular/core';
import { Router } from '@angular/router';
import { tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { MobileAppSettings } from '../models/device-settings.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { NativeShellService } from './native-shell.service';
import { needsOnboarding } from './needs-onboarding';
import { PushNotificationService } from './push-notification.service';
import { SlidesAdapter } from './slides.adapter';
import { SlideOptions, SlidesComponent } from './slides.component';

export interface OnboardingSlide {
  /** The name of the slide's template. */
  template: string;
  selected: boolean;
}

/** The introduction of the phone app: slides, then the app's home. */
@Directive()
export abstract class OrderModePageBase {
  readonly environment = CoreEnvironment;
  /** Whether the page was ever opened by its own URL. */
  appHome = false;
  onBoardingComplete = false;
  onboardingSlides: OnboardingSlide[] = [
    { template: 'onBoardingSlide1', selected: true },
    { template: 'onBoardingSlide2', selected: false },
    { template: 'appHomeInner', selected: false },
  ];
  /**
   * The slides open at the first one, so there is nothing to go back to yet.
   */
  slideOpts: SlideOptions = { allowTouchMove: true, allowSlidePrev: false };
  canGoBack = false;
  canGoForward = true;
  locationPermissionsEnabled = false;
  pushEnabled = false;
  slidesAdapter?: SlidesAdapter;

  protected readonly router = inject(Router);
  protected readonly state = inject(AppStateSelectors).now;
  protected readonly actions = inject(AppStateActions);
  protected readonly nativeShell = inject(NativeShellService);
  private readonly push = inject(PushNotificationService);
  private readonly carousels = viewChildren(SlidesComponent);

  constructor() {
    // The carousel isn't rendered yet, so this first call sets only the flags. Locks and push
    // status follow when the page is entered with an adapter present.
    this.constructPage();
    // `carousels` is empty until the template is rendered. The effect runs again when the list
    // changes, so the adapter belongs to the carousel that is on the page.
    effect(() => {
      const [carousel] = this.carousels();
      if (!carousel) return;
      this.slidesAdapter = new SlidesAdapter(carousel);
      void this.slidesAdapter.update();
    });
  }

  ionViewWillEnter(): void {
    // Ionic may keep the page and show it again without a new construction, so the state is read
    // again here.
    this.constructPage();
  }

  ionViewDidLeave(): void {
    this.completeOnboarding();
    this.actions.setRedirect(null);
    this.onBoardingComplete = true;
  }

  /** Stores that the slides were shown, however the guest leaves the page. */
  protected completeOnboarding(): void {
    const settings = this.state().mobileAppSettings;
    // A later visit ends here, so settings and headers aren't stored again each time the guest
    // leaves.
    if (settings?.onboardingComplete) return;
    // Copies the other settings, because the new object replaces the stored one. The headers come
    // afterwards, and are added to a copy that already contains `onboardingComplete`.
    this.actions.setMobileAppSettings(new MobileAppSettings({ ...settings, onboardingComplete: true }));
    this.nativeShell.initializePunchhHeaders();
  }

  constructPage(): void {
    if (this.router.url === '/order/app-home') this.appHome = true;
    this.onBoardingComplete = !needsOnboarding(this.state().mobileAppSettings);
    if (!CoreEnvironment.requireOnBoarding || !this.slidesAdapter) return;
    // While the introduction isn't completed, the guest can't swipe back; afterwards the lock is
    // lifted.
    void this.slidesAdapter.lockSwipeToPrev(!this.onBoardingComplete);
    void this.followPush(this.push.getPushPermissionStatus());
  }

  /** Opens the menu if an order was started, otherwise the start page. */
  orderNow(): Promise<boolean> {
    const { basket, selectedLocation } = this.state();
    // The menu's address needs the location's slug, so a basket without a selected location also
    // leads to the start page.
    return this.router.navigate(basket && selectedLocation ? ['/location', selectedLocation.slug, 'menu'] : ['/']);
  }

  async enableLocationServices(): Promise<void> {
    // `isTap` lets the question about system settings appear even if the guest has declined it
    // before.
    const wishes = { askSettings: true, isTap: true };
    // A failed request counts as not granted, so the tap causes no unhandled rejection.
    const isGranted = await this.nativeShell.requestLocationPermission(wishes).catch(() => false);
    if (isGranted) this.locationPermissionsEnabled = true;
  }

  async onTabChange(index?: number | null): Promise<void> {
    // `slideChanged` passes `undefined` if there is no adapter. The loose comparison catches that
    // and `null`, but lets index 0 through.
    if (index == null) return;
    await this.slidesAdapter?.slideTo(index);
    this.onboardingSlides.forEach((slide, position) => (slide.selected = position === index));
    // Asks the carousel where it is after the move, and falls back to the requested index without
    // an adapter.
    const active = (await this.slidesAdapter?.getActiveIndex()) ?? index;
    this.canGoBack = active > 0;
    // With three slides, index 2 gives `2 < 2`, so there is no way forward; index 0 allows forward
    // but not back.
    this.canGoForward = active < this.onboardingSlides.length - 1;
    void this.slidesAdapter?.lockSwipeToPrev(!this.canGoBack);
    void this.slidesAdapter?.lockSwipeToNext(!this.canGoForward);
  }

  /** Updates the dots and arrows, and the directions in which a finger can move the slides. */
  async slideChanged(): Promise<void> {
    await this.onTabChange(await this.slidesAdapter?.getActiveIndex());
  }

  /** Stores whether push messages are allowed. Keeps the old value if there is no response. */
  private async followPush(answer: Promise<string | undefined>): Promise<void> {
    const state = await answer.catch(() => undefined);
    if (state) this.pushEnabled = state === 'granted';
  }

  // For other brands.

  enablePushNotes(): Promise<void> {
    return this.followPush(this.push.requestPushPermissions(true));
  }

  notifyAlreadyEnabled(serviceName: string): void {
    const text = `${serviceName} services have been enabled.`;
    void tellGuest(this.actions, { title: 'Services Enabled', text, button: 'Ok', ionAlert: true });
  }

  async onTabChangeArrows(forward: boolean): Promise<void> {
    await (forward ? this.slidesAdapter?.slideNext() : this.slidesAdapter?.slidePrev());
    await this.slideChanged(); // doesn't wait until the slide stops
  }
}
