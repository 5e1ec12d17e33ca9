import { NgComponentOutlet } from '@angular/common';
import { Component, DestroyRef, OnInit, computed, inject, signal } from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationSkipped, RouterLink } from '@angular/router';
import { EMPTY, Observable, catchError, delayWhen, exhaustMap, filter, from, map, merge, take } from 'rxjs';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { ScreenReader } from '../../core/native/screen-reader.adapter';
import { CmsDataDirective } from '../../core/shell/cms-data.directive';
import { OnDemand } from '../../core/shell/on-demand.service';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { memberRecord } from '../../core/state/member';
import { FirstPage } from '../../core/util/first-page.service';
import { CountUpComponent } from '../shared/count-up.component';
import { wideWindow } from '../shared/wide-window';
import { CustomNavbarBase } from './custom-navbar.base';
import { NavClickPipe } from './nav-click.pipe';

const flyout = () => import('./nav-flyout.component');

/** The app's header, with the menu drawer. */
@Component({
  selector: 'app-custom-navbar',
  templateUrl: './custom-navbar.component.html',
  styleUrl: './custom-navbar.component.css',
  imports: [
    CmsDataDirective,
    CountUpComponent,
    Ga4EventDirective,
    NavClickPipe,
    NgComponentOutlet,
    RouterLink,
    SvgIconComponent,
  ],
})
export class CustomNavbarComponent extends CustomNavbarBase implements OnInit {
  private readonly screenReader = inject(ScreenReader);
  private readonly destroyRef = inject(DestroyRef);
  private readonly firstPage = inject(FirstPage);
  private readonly onDemand = inject(OnDemand);

  private readonly newPages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  /**
   * The menu drawer. Its code is loaded after the first page, or earlier if the guest opens it. After a failure, the
   * drawer stays closed until the next tap.
   */
  protected readonly flyout = toSignal(
    merge(
      this.newPages.pipe(delayWhen(() => this.firstPage.isThere)),
      this.localSelectors.navFlyoutOpen.pipe(filter(Boolean)),
    ).pipe(
      exhaustMap(() =>
        from(flyout()).pipe(
          catchError(() => (this.mobileMenuOpen() ? this.onDemand.fetch(flyout) : EMPTY)),
          catchError(() => {
            this.local.setMobileMenuOpen(false);
            return EMPTY;
          }),
        ),
      ),
      map((file) => file.NavFlyoutComponent),
      take(1),
    ),
  );

  readonly isMobileMenuOpen = outputFromObservable(this.localSelectors.navFlyoutOpen.pipe(map(Boolean)));
  /** Whether Android's screen reader is active. */
  readonly isTalkBackEnabled = signal(false);
  readonly hideNavBar = toSignal(
    this.localSelectors.navBarState.pipe(
      filter((isShown) => isShown !== undefined),
      map((isShown) => !isShown),
    ),
    { initialValue: false },
  );
  /** Whether this is the page to which a sign-in with another service returns. */
  protected readonly isCallback = toSignal(
    this.newPages.pipe(map(({ urlAfterRedirects }) => urlAfterRedirects.startsWith('/oauth'))),
  );
  private readonly isWide = wideWindow();
  /** On narrow screens, the open menu covers the header. */
  protected readonly isCovered = computed(() => !!this.flyout() && this.mobileMenuOpen() && !this.isWide());
  /** Also `true` for a bag from storage, whose items are only known after it was reloaded. */
  protected readonly hasFood = computed(() => !!this.basket()?.isFilled());
  protected readonly bagSize = computed(() => {
    if (!this.hasFood()) return '';
    const count = this.numItems();
    return count ? `, ${count} ${count === 1 ? 'item' : 'items'}` : ', with items';
  });

  ngOnInit(): void {
    const untilDestroyed = <T>(stream: Observable<T>) => stream.pipe(takeUntilDestroyed(this.destroyRef));
    // If the guest opens the menu during a navigation, it stays open.
    let pendingNavigation: number | undefined;
    const openings = this.localSelectors.navFlyoutOpen.pipe(filter(Boolean));
    untilDestroyed(openings).subscribe(() => (pendingNavigation = this.router.currentNavigation()?.id));
    untilDestroyed(this.newPages).subscribe(({ id }) => id !== pendingNavigation && this.closeOnNewPage());
    // The router skips links to the current page. They also close the menu, otherwise a tap on them would have no effect.
    const skips = this.router.events.pipe(filter((event) => event instanceof NavigationSkipped));
    untilDestroyed(skips).subscribe(() => this.local.setMobileMenuOpen(false));
    const guests = memberRecord(this.selectors).pipe(filter((member) => !member));
    untilDestroyed(guests).subscribe(() => this.leaveMemberPage());
    void this.checkTalkBackState();
  }

  async checkTalkBackState(): Promise<void> {
    if (!this.platform.is('android')) return;
    this.screenReader.changes
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((isOn) => this.isTalkBackEnabled.set(isOn));
    this.isTalkBackEnabled.set(await this.screenReader.isEnabled());
  }

  /** Closes a member's page after the sign-out. The list of orders also has a version for guests, but not at a kiosk. */
  private leaveMemberPage(): void {
    const pages = this.environment.isKiosk ? /\/(settings|rewards|recent)(?![^/?#])/ : /\/(settings|rewards)(?![^/?#])/;
    if (!pages.test(this.router.url)) return;
    void this.router.navigateByUrl(this.selectors.now().redirect || '/', { replaceUrl: true });
    this.actions.setRedirect(null);
  }
}
