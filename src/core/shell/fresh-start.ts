import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { Logger } from '../util/logger.service';
import { goesOnWithVisit } from './missing-code.service';

/** Goes with a navigation after which no page may be as somebody has left it, not even the one that shows. */
export class FreshStart {}

/** Makes a kiosk ready for the next guest. */
@Injectable({ providedIn: 'root' })
export class FreshStartService {
  private readonly router = inject(Router);
  private readonly actions = inject(AppStateActions);
  private readonly address = inject(Location);
  private readonly logger = new Logger('FreshStartService');
  private readonly starts = new Subject<void>();

  /** For whoever keeps something of a guest's visit outside the state. */
  readonly begun = this.starts.asObservable();

  /**
   * For the start of the app: a crash or the nightly restart may have come in the middle of an order. The first page comes first,
   * because only the way back to it removes the other pages, with what the next guest types there.
   */
  beginRun(): void {
    if (goesOnWithVisit()) return;
    this.forgetGuest();
    this.address.replaceState('/');
  }

  /** Her bag and her account are gone at once. For the platform's part nobody waits: it may be away. */
  forgetGuest(): void {
    this.actions.clearBasket();
    this.actions.setRedirect(null);
    this.actions.userLoggedOut().catch((failure) => this.logger.error('The log-out did not end well', failure));
  }

  /** Leads to the first page as if the app had just been opened: no dialog and no earlier page is left. */
  begin(): void {
    this.starts.next();
    // Some dialogs close by their own buttons alone. In an alert of the system's style "cancel" may be the button that acts.
    for (const modal of overlays('ion-modal')) void modal.dismiss(undefined, 'cancel');
    for (const overlay of overlays('ion-alert, ion-popover')) void overlay.dismiss();
    const wishes = { info: new FreshStart(), onSameUrlNavigation: 'reload' } as const;
    void this.router.navigateByUrl('/', wishes);
  }
}

function overlays(selector: string): NodeListOf<HTMLIonModalElement | HTMLIonAlertElement> {
  return document.querySelectorAll(selector);
}
