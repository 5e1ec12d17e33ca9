import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

const plugin = registerPlugin<{ requestReview(): Promise<void> }>('InAppReview');

/** The phone's prompt to rate the app in the app store. */
@Injectable({ providedIn: 'root' })
export class StoreReview {
  /** Also resolves if the phone decides to show nothing. Rejects in a browser. */
  request(): Promise<void> {
    return plugin.requestReview();
  }
}
