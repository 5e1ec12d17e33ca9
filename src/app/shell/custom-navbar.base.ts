import { Directive, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { MParticleEventType } from '../../core/native/mparticle';
import { Modals } from '../../core/shell/modals';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { NavbarBase } from '../../core/shell/navbar.base';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { Logger } from '../../core/util/logger.service';
import { pause } from '../../core/util/pause';
import { OutsideServices, customerData } from '../analytics/outside-services.service';
import { Brand } from '../settings/brands.data';
import { CompanyPages } from '../settings/company-pages';
import { Environment } from '../settings/environment';
import { groupDigits } from '../shared/group-digits';
import { memberPoints } from '../shared/rewards/member-points';
import { PunchhHelperService } from '../shared/rewards/punchh-helper.service';

const TAPS_BEFORE_DEBUG_VIEW = 10;
/** How long a sign-out waits for its report, whose code may still be loading. */
const PATIENCE_MS = 500;

/** Shared by the header and its menu drawer: the drawer's state, the member's points, links, and the sign-out. */
@Directive()
export abstract class CustomNavbarBase extends NavbarBase {
  protected override readonly environment = Environment;
  protected readonly local = inject(LocalAppStateActions);
  protected readonly localSelectors = inject(LocalAppStateSelectors);
  protected readonly platform = inject(Platform);
  private readonly shell = inject(NativeShellService);
  private readonly outside = inject(OutsideServices);
  private readonly modals = new Modals();
  private readonly device = inject(DeviceInfo);
  private readonly logger = new Logger('CustomNavbarBase');
  private debugCount = 0;

  readonly currentAppVersion = signal<string | null>(null);

  readonly inPilot = inject(PunchhHelperService).inPilot;
  readonly loyaltyPoints = memberPoints();
  readonly loyaltyPointsDisplay = computed(() => groupDigits(this.loyaltyPoints()));

  readonly privacyLink = CompanyPages.privacy;
  readonly genTermsLink = CompanyPages.terms;
  readonly privacyCALink = Brand.californiaPrivacy;
  readonly rewardsTermsLink = CompanyPages.rewardsTerms;
  readonly adaComplianceLink = CompanyPages.accessibility;
  readonly animalWelfareLink = CompanyPages.animalWelfare;
  readonly doNotSellMyInfoLink = CompanyPages.privacyRequest;
  readonly contactUsLink = CompanyPages.feedbackOnApp;

  constructor() {
    super();
    const menu = this.localSelectors.navFlyoutOpen.pipe(takeUntilDestroyed());
    menu.subscribe((isOpen) => {
      this.mobileMenuOpen.set(!!isOpen);
      this.debugCount = 0;
    });
  }

  override toggleMobileMenu(): void {
    this.local.setMobileMenuOpen(!this.mobileMenuOpen());
  }

  /** The core calls this at each step of a navigation. But the menu closes only when the new page is open. */
  override closeMobileMenu(): void {
    // See `closeOnNewPage`.
  }

  async logout(event?: Event): Promise<void> {
    event?.preventDefault();
    if (await this.askToLogOut()) await this.reportAndLogOut();
  }

  /** Opens the URL outside the app, except at a kiosk. */
  openExternalLink(address: string, event?: Event): void {
    event?.preventDefault();
    this.shell.launchBrowser(address);
  }

  /**
   * Opens the debug view after many taps on an invisible strip. The count starts again when the menu opens, so that the
   * accidental taps of many guests at a kiosk don't add up.
   */
  async debugViewer(): Promise<void> {
    if (++this.debugCount <= TAPS_BEFORE_DEBUG_VIEW) return;
    this.debugCount = 0;
    const debugView = () => import('./debug-view.component').then((file) => file.DebugViewComponent);
    await this.modals.ask(debugView, { label: 'Debug' });
  }

  async getAppVersion(): Promise<void> {
    if (!this.environment.isMobileApp) return;
    this.currentAppVersion.set((await this.device.installedApp())?.version ?? null);
  }

  protected closeOnNewPage(): void {
    super.closeMobileMenu();
    if (this.localSelectors.now().navFlyoutOpen) this.local.setMobileMenuOpen(false);
  }

  private async reportAndLogOut(): Promise<void> {
    this.local.setSigningInWithSSO(false);
    // Report the sign-out first, because afterwards the service no longer knows the member.
    const told = this.outside.call(customerData, (service) =>
      service.logMParticleEvent('Logged Out', MParticleEventType.Other),
    );
    await Promise.race([told, pause(PATIENCE_MS)]);
    try {
      // Neither Back nor the next sign-in may open the member's last page.
      const page = this.environment.isKiosk || this.platform.is('desktop') ? '/' : '/order/recent';
      if (!(await this.logOut.run())) await this.router.navigateByUrl(page, { replaceUrl: true });
      this.actions.setRedirect(null);
    } catch (failure) {
      this.logger.error('Signing out did not end well', failure);
    }
    this.local.setMobileMenuOpen(false);
  }
}
