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
/** So long a log-out waits for the report of it, whose code may still have to come. */
const PATIENCE_MS = 500;

/** What the header and its menu drawer share: whether the drawer is open, the member's balance, links, and the way out. */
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

  /** The core closes the menu at each step of a navigation; this one waits for the new page. */
  override closeMobileMenu(): void {
    // Nothing yet: see closeOnNewPage.
  }

  async logout(event?: Event): Promise<void> {
    event?.preventDefault();
    if ((await this.wantsToLogOut()) && !this.leaveSessionM()) await this.logOutHere();
  }

  /** The address opens outside the app, on a phone too. */
  openExternalLink(address: string, event?: Event): void {
    event?.preventDefault();
    this.shell.launchBrowser(address);
  }

  /** Counts taps on a strip that nobody sees, anew each time that the menu opens: at a kiosk many people hit it by mistake. */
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

  private async logOutHere(): Promise<void> {
    this.local.setSigningInWithSSO(false);
    // While she is still known there: the service forgets her with the member record.
    const told = this.outside.tell(customerData, (service) =>
      service.logMParticleEvent('Logged Out', MParticleEventType.Other),
    );
    await Promise.race([told, pause(PATIENCE_MS)]);
    try {
      await this.actions.userLoggedOut();
      // Neither a step back nor the next sign-in may lead to where she was.
      await this.router.navigateByUrl(this.platform.is('desktop') ? '/' : '/order/recent', { replaceUrl: true });
      this.actions.setRedirect(null);
    } catch (failure) {
      this.logger.error('Signing out did not end well', failure);
    }
    this.local.setMobileMenuOpen(false);
  }
}
