import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

const plugin = registerPlugin<{ requestReview(): Promise<void> }>('InAppReview');

/** The phone's own prompt for stars in its store. */
@Injectable({ providedIn: 'root' })
export class StoreReview {
  /** Also succeeds when the phone has chosen to show nothing. A browser has no such prompt and refuses. */
  request(): Promise<void> {
    return plugin.requestReview();
  }
}
