import {
  Component,
  DestroyRef,
  OnInit,
  Type,
  ViewContainerRef,
  computed,
  inject,
  inputBinding,
  model,
  signal,
  viewChild,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, RouterLink } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import {
  EMPTY,
  Observable,
  catchError,
  distinctUntilChanged,
  exhaustMap,
  filter,
  from,
  map,
  merge,
  startWith,
  switchMap,
  take,
} from 'rxjs';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { CONNECTION_LOST, tellGuest } from '../../core/facade/alerts';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { MParticleEventType } from '../../core/native/mparticle';
import { ScreenReader } from '../../core/native/screen-reader.adapter';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { Modals } from '../../core/shell/modals';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { NavbarBase } from '../../core/shell/navbar.base';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { memberRecord } from '../../core/state/member';
import { Logger } from '../../core/util/logger.service';
import { onDemand } from '../../core/util/on-demand';
import { OutsideServices, customerData } from '../analytics/outside-services.service';
import { Environment } from '../settings/environment';
import { OutsideSites } from '../settings/outside-sites';
import { CountUpComponent } from '../shared/count-up.component';
import { groupDigits } from '../shared/group-digits';
import { PunchhHelperService } from '../shared/rewards/punchh-helper.service';
import { wideWindow } from '../shared/wide-window';
import { NavClickPipe } from './nav-click.pipe';

const TAPS_BEFORE_DEBUG_VIEW = 10;

/** The header of every screen, and all that its menu drawer can do. */
@Component({
  selector: 'app-custom-navbar',
  templateUrl: './custom-navbar.component.html',
  styleUrl: './custom-navbar.component.css',
  imports: [CmsDataDirective, CountUpComponent, Ga4EventDirective, NavClickPipe, RouterLink, SvgIconComponent],
})
export class CustomNavbarComponent extends NavbarBase implements OnInit {
  protected override readonly environment = Environment;
  private readonly local = inject(LocalAppStateActions);
  private readonly localSelectors = inject(LocalAppStateSelectors);
  private readonly shell = inject(NativeShellService);
  private readonly outside = inject(OutsideServices);
  private readonly platform = inject(Platform);
  private readonly modals = new Modals();
  private readonly device = inject(DeviceInfo);
  private readonly screenReader = inject(ScreenReader);
  private readonly destroyRef = inject(DestroyRef);
  private readonly logger = new Logger('CustomNavbarComponent');
  private debugCount = 0;

  private readonly newPages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  /** The menu drawer. Its code comes after the first page; when that fails, it stays closed until the next tap. */
  private readonly flyout: Observable<Type<unknown>> = merge(
    this.newPages,
    this.localSelectors.navFlyoutOpen.pipe(filter(Boolean)),
  ).pipe(
    exhaustMap(() =>
      from(onDemand(() => import('./nav-flyout.component'))).pipe(
        catchError(() => {
          if (this.mobileMenuOpen()) void tellGuest(this.actions, CONNECTION_LOST);
          this.local.setMobileMenuOpen(false);
          return EMPTY;
        }),
      ),
    ),
    map((file) => file.NavFlyoutComponent),
    take(1),
  );
  private readonly flyoutPlace = viewChild('flyoutPlace', { read: ViewContainerRef });

  readonly isMobileMenuOpen = outputFromObservable(this.localSelectors.navFlyoutOpen.pipe(map(Boolean)));
  /** Whether Android reads the screen aloud. */
  readonly isTalkBackEnabled = model(false);
  readonly hideNavBar = toSignal(
    this.localSelectors.navBarState.pipe(
      filter((isShown) => isShown !== undefined),
      map((isShown) => !isShown),
    ),
    { initialValue: false },
  );
  private readonly isWide = wideWindow();
  /** On narrow screens the open menu lies over the header. */
  protected readonly isCovered = computed(() => this.mobileMenuOpen() && !this.isWide());
  protected readonly bagSize = computed(() => {
    const count = this.basket()?.products?.length ? this.numItems() : 0;
    return count ? `, ${count} ${count === 1 ? 'item' : 'items'}` : '';
  });
  readonly currentAppVersion = signal<string | null>(null);

  readonly inPilot = inject(PunchhHelperService).inPilot;
  /** Begins anew with each member, so that nobody sees the balance of somebody else. */
  readonly loyaltyPoints = toSignal(
    memberRecord(this.selectors).pipe(
      map(Boolean),
      distinctUntilChanged(),
      switchMap(() =>
        this.selectors.loyaltyPoints.pipe(
          map(balanceOf),
          filter((points) => Number.isInteger(points)),
          startWith(0),
        ),
      ),
    ),
    { initialValue: 0 },
  );
  readonly loyaltyPointsDisplay = computed(() => groupDigits(this.loyaltyPoints()));

  private readonly site = OutsideSites.brand(this.environment.apiClientId);
  readonly privacyLink = `${this.site}/privacy-policy`;
  readonly genTermsLink = `${this.site}/terms-and-conditions`;
  readonly privacyCALink = `${this.site}/california-privacy-policy`;
  readonly rewardsTermsLink = `${this.site}/perkwell-terms`;
  readonly adaComplianceLink = `${this.site}/accessibility`;
  readonly animalWelfareLink = `${this.site}/animal-welfare`;
  readonly doNotSellMyInfoLink = `${OutsideSites.privacyRequests}/consumer/make_request`;
  readonly contactUsLink = `${OutsideSites.feedback}/USA/?source=app`;

  ngOnInit(): void {
    const isHere = takeUntilDestroyed(this.destroyRef);
    this.localSelectors.navFlyoutOpen.pipe(isHere).subscribe((isOpen) => this.mobileMenuOpen.set(!!isOpen));
    this.newPages.pipe(isHere).subscribe(() => this.closeOnNewPage());
    const guests = memberRecord(this.selectors).pipe(filter((member) => !member));
    guests.pipe(isHere).subscribe(() => this.leaveMemberPage());
    const bindings = [inputBinding('isTalkBackEnabled', this.isTalkBackEnabled)];
    this.flyout
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((type) => this.flyoutPlace()?.createComponent(type, { bindings }));
    void this.getAppVersion();
    void this.checkTalkBackState();
  }

  override toggleMobileMenu(): void {
    this.local.setMobileMenuOpen(!this.mobileMenuOpen());
  }

  /** The base closes its menu at each step of a navigation; this one waits for the new page. */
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

  /** Counts taps on a strip that nobody sees. */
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

  async checkTalkBackState(): Promise<void> {
    if (!this.platform.is('android')) return;
    this.screenReader.changes
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((isOn) => this.isTalkBackEnabled.set(isOn));
    this.isTalkBackEnabled.set(await this.screenReader.isEnabled());
  }

  /** Somebody who is signed out has nothing to see on a member's pages. */
  protected leaveMemberPage(): void {
    if (!/\/(settings|rewards)(?![^/?#])/.test(this.router.url)) return;
    void this.router.navigateByUrl(this.selectors.now().redirect || '/');
    this.actions.setRedirect(null);
  }

  private closeOnNewPage(): void {
    super.closeMobileMenu();
    if (this.localSelectors.now().navFlyoutOpen) this.local.setMobileMenuOpen(false);
  }

  private async logOutHere(): Promise<void> {
    this.local.setSigningInWithSSO(false);
    // While she is still known there: the service forgets her with the member record.
    this.outside.tell(customerData, (service) => service.logMParticleEvent('Logged Out', MParticleEventType.Other));
    try {
      await this.actions.userLoggedOut();
      await this.router.navigateByUrl(this.platform.is('desktop') ? '/' : '/order/recent');
    } catch (failure) {
      this.logger.error('Signing out did not end well', failure);
    }
    this.local.setMobileMenuOpen(false);
  }
}

function balanceOf(points: { currentPoints?: unknown } | null | undefined): number {
  return Number(points?.currentPoints ?? NaN);
}
