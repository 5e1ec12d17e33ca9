import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { NavigationCancel, NavigationEnd, NavigationSkipped, Router } from '@angular/router';
import { Subject, pairwise } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';
import { MissingCode, takeReloadMark } from './missing-code.service';
import { WayBack } from './way-back.service';

/** Marks a navigation after which no open page may be reused, not even the current one. */
export class FreshStart {}

export function isFreshStart(router: Router): boolean {
  return router.currentNavigation()?.extras.info instanceof FreshStart;
}

/**
 * Whether the current navigation removes all open pages and their input: a `FreshStart`, and at a kiosk each one to the
 * first page, because the next guest begins there.
 */
export function removesAllPages(router: Router): boolean {
  const opensFirstPage = router.currentNavigation()?.finalUrl?.root.hasChildren() === false;
  return isFreshStart(router) || (!!CoreEnvironment.isKiosk && opensFirstPage);
}

/** Resets a kiosk for the next guest. */
@Injectable({ providedIn: 'root' })
export class FreshStartService {
  private readonly router = inject(Router);
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly missingCode = inject(MissingCode);
  private readonly address = inject(Location);
  private readonly wayBack = inject(WayBack);
  private readonly logger = new Logger('FreshStartService');
  private readonly starts = new Subject<void>();

  /** Emits when a running kiosk is reset, to delete a guest's data outside the state. */
  readonly begun = this.starts.asObservable();

  /** Called when the app starts, because a crash may have interrupted an order. The kiosk then opens its first page. */
  beginRun(): void {
    this.watchFirstPage();
    // Also checks the path, because there is no bag after an order, but the guest may still read the confirmation.
    this.missingCode.reloadWhile(() => location.pathname === '/' && !this.hasGuest());
    if (takeReloadMark()) return;
    this.forgetGuest();
    this.address.replaceState('/');
  }

  /**
   * Deletes the guest's bag and session at once, also the bag of a member who has signed out. Doesn't wait for the
   * platform, which may not respond.
   */
  forgetGuest(): void {
    this.actions.clearBasket();
    this.actions.forgetLeftBasket();
    this.actions.setRedirect(null);
    this.actions.userLoggedOut().catch((failure) => this.logger.error('The log-out did not end well', failure));
    // The next guest's sign-in must not return to this guest's last page.
    this.wayBack.remember('/');
  }

  /** Whether there is a guest's bag or session. */
  hasGuest(): boolean {
    const { basket, authentication } = this.state();
    return !!(basket ?? authentication);
  }

  /** Opens a page as after a new start: closes all dialogs, and removes all earlier pages. */
  begin(url = '/'): void {
    this.starts.next();
    // Some modals close only with the role "cancel". A native alert with `cancelTriggersCallback` would take that role
    // as a confirmation.
    for (const modal of overlays('ion-modal')) void modal.dismiss(undefined, 'cancel');
    for (const overlay of overlays('ion-alert, ion-popover')) void overlay.dismiss();
    this.openNew(url);
  }

  /** Prepares the first page for the next guest when it opens, and after a tap on its logo. */
  private watchFirstPage(): void {
    this.router.events.pipe(pairwise()).subscribe(([previous, event]) => {
      if (event instanceof NavigationEnd && event.urlAfterRedirects === '/') this.receiveGuest();
      if (!(event instanceof NavigationSkipped) || event.url !== '/') return;
      // The router skips links to the current page. A guard that returns the guest to it, for example because there is no
      // bag, first cancels another navigation. Then keep the page and its input.
      if (!(previous instanceof NavigationCancel)) this.openNew('/');
    });
  }

  /**
   * Ends the session if something is under way, because without a member or food in the bag, the next guest begins here.
   * Otherwise, the response to the last guest's sign-in would sign in the next one.
   */
  private receiveGuest(): void {
    const { basket, authentication } = this.state();
    const hasFood = !!basket?.isFilled() || this.actions.additions() > 0;
    if (!authentication && !hasFood && this.actions.isUpdatingBasket()) this.actions.forgetMember();
  }

  private openNew(url: string): void {
    const wishes = { info: new FreshStart(), onSameUrlNavigation: 'reload' } as const;
    void this.router.navigateByUrl(url, wishes);
  }
}

function overlays(selector: string): NodeListOf<HTMLIonModalElement | HTMLIonAlertElement> {
  return document.querySelectorAll(selector);
}
