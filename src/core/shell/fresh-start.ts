import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';

/** Goes with a navigation after which no page may be as somebody has left it, not even the one that shows. */
export class FreshStart {}

/** Leads to the first page as if the app had just been opened: no dialog and no earlier page is left. */
@Injectable({ providedIn: 'root' })
export class FreshStartService {
  private readonly router = inject(Router);

  async begin(): Promise<void> {
    // Some dialogs close by their own buttons alone. In an alert of the system's style "cancel" may be the button that acts.
    for (const modal of overlays('ion-modal')) void modal.dismiss(undefined, 'cancel');
    for (const overlay of overlays('ion-alert, ion-popover')) void overlay.dismiss();
    await this.router.navigateByUrl('/', { info: new FreshStart(), onSameUrlNavigation: 'reload' });
  }
}

function overlays(selector: string): NodeListOf<HTMLIonModalElement | HTMLIonAlertElement> {
  return document.querySelectorAll(selector);
}
