import { Location } from '@angular/common';
import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, NavigationStart, Router, RoutesRecognized } from '@angular/router';
import { filter, pairwise } from 'rxjs';
import { PerformanceTraces } from '../../core/native/performance-traces.adapter';
import { SoftKeyboard } from '../../core/native/soft-keyboard.adapter';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { SeoService } from '../../core/shell/seo.service';
import { AppStateActions } from '../../core/state/app-state-actions.service';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Environment } from '../settings/environment';
import { tellConnectionLost } from './connection-lost';

/** Pages of the sign-in, to which nobody wants to return after it. */
const SIGN_IN = /^\/(account|oauth)/;

/** What every change of page brings with it. */
@Injectable({ providedIn: 'root' })
export class PageChores {
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly nativeShell = inject(NativeShellService);
  private readonly seo = inject(SeoService);
  private readonly keyboard = inject(SoftKeyboard);
  private readonly traces = inject(PerformanceTraces);
  private readonly location = inject(Location);

  start(): void {
    const events = this.router.events.pipe(takeUntilDestroyed(this.destroyRef));
    events.subscribe((event) => {
      if (event instanceof NavigationStart) this.leave(event);
      if (event instanceof NavigationEnd) this.arrive(event);
      if (event instanceof NavigationError) this.startAnew(event);
    });
    const pages = events.pipe(filter((event) => event instanceof RoutesRecognized));
    pages.pipe(pairwise()).subscribe(([{ urlAfterRedirects: last }]) => {
      if (!SIGN_IN.test(last)) this.actions.setRedirect(last);
    });
  }

  private leave({ url }: NavigationStart): void {
    if (Environment.isMobileApp) void this.keyboard.hide();
    const trace = traceName(url);
    if (trace) this.traces.start(trace);
  }

  private arrive({ url }: NavigationEnd): void {
    const trace = traceName(url);
    if (trace) this.traces.stop(trace);
    this.seo.updateOpenGraphData();
    // An alert in the phone's own style would stay above the new page.
    if (this.state().openAlert) this.nativeShell.alertController.dismiss().catch(() => undefined);
  }

  /**
   * A page whose code could not be fetched. The browser remembers that and never asks for it again, so the next try has to
   * be a new start of the app. One that has just started would only turn in circles.
   */
  private startAnew({ url, error }: NavigationError): void {
    if (!/module/i.test(String(error))) return;
    if (navigator.onLine && this.router.navigated) location.assign(this.location.prepareExternalUrl(url));
    else tellConnectionLost(this.actions);
  }
}

/** Named after the last two parts of the address; the start page has no trace. */
function traceName(address: string): string | undefined {
  const [path] = address.split(/[?#]/);
  const name = path.split('/').filter(Boolean).slice(-2).join('/');
  return name && `screen_rendering:${name.slice(0, 80)}`;
}
