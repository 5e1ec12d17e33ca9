import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, NavigationStart, Router, RoutesRecognized } from '@angular/router';
import { filter, map, pairwise } from 'rxjs';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { PerformanceTraces } from '../../core/native/performance-traces.adapter';
import { SoftKeyboard } from '../../core/native/soft-keyboard.adapter';
import { MissingCode } from '../../core/shell/missing-code.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { SeoService } from '../../core/shell/seo.service';
import { stayCheck } from '../../core/shell/stay-check';
import { WayBack } from '../../core/shell/way-back.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Logger } from '../../core/util/logger.service';
import { Environment } from '../settings/environment';

/** The pages of the account and of the sign-in. Guests don't return to them afterwards. */
const SIGN_IN = /^\/(account|oauth)/;
/** Anyone with the URL can open an order's page, so the next guest must not return to it. */
const ORDER = /^\/order\/recent\/order-details\//;
const REMEMBERED_PAGES = 4;

/** Does what is necessary at each change of the page. */
@Injectable({ providedIn: 'root' })
export class PageChores {
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly nativeShell = inject(NativeShellService);
  private readonly wayBack = inject(WayBack);
  private readonly seo = inject(SeoService);
  private readonly keyboard = inject(SoftKeyboard);
  private readonly traces = inject(PerformanceTraces);
  private readonly missingCode = inject(MissingCode);
  private readonly logger = new Logger('PageChores');
  /** The last opened URLs, the newest at the end. */
  readonly lastPages: string[] = [];

  start(): void {
    const events = this.router.events.pipe(takeUntilDestroyed(this.destroyRef));
    events.subscribe((event) => {
      if (event instanceof NavigationStart) this.leave(event);
      if (event instanceof NavigationEnd) this.arrive(event);
      if (event instanceof NavigationError) void this.retryPage(event);
    });
    const pages = events.pipe(
      filter((event) => event instanceof RoutesRecognized),
      map(({ urlAfterRedirects: url }) => ({ url, isMembers: ORDER.test(url) && !!this.state().authentication })),
    );
    pages.pipe(pairwise()).subscribe(([{ url, isMembers }]) => {
      if (!SIGN_IN.test(url) && !isMembers) this.actions.setRedirect(url);
    });
  }

  private leave({ url }: NavigationStart): void {
    if (Environment.isMobileApp) void this.keyboard.hide();
    const trace = traceName(url);
    if (trace) this.traces.start(trace);
  }

  private arrive({ url, urlAfterRedirects }: NavigationEnd): void {
    this.wayBack.remember(urlAfterRedirects);
    this.lastPages.push(urlAfterRedirects);
    if (this.lastPages.length > REMEMBERED_PAGES) this.lastPages.shift();
    const trace = traceName(url);
    if (trace) this.traces.stop(trace);
    this.seo.updateOpenGraphData();
    // An alert in the phone's own style would stay above the new page.
    if (this.state().openAlert) this.nativeShell.alertController.dismiss().catch(() => undefined);
  }

  /** Retries a page whose code was missing. */
  private async retryPage({ url, error }: NavigationError): Promise<void> {
    this.logger.error('A page could not be opened', error);
    const { extras } = this.router.currentNavigation() ?? {};
    const isOnPage = stayCheck(this.router);
    if ((await this.missingCode.answer(error, url)) && isOnPage()) await this.router.navigateByUrl(url, extras);
  }
}

/** Returns a name with the last two parts of the URL's path; empty for the start page, which has no trace. */
function traceName(address: string): string | undefined {
  const [path] = address.split(/[?#]/);
  const name = path.split('/').filter(Boolean).slice(-2).join('/');
  return name && `screen_rendering:${name.slice(0, 80)}`;
}
