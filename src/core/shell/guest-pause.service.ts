import { Injectable, NgZone, inject } from '@angular/core';
import { pause } from '../util/pause';
import { SECOND } from '../util/within';

/**
 * The events by which a guest uses the app. A tap that the app ignores has only a `pointerup`, that of a screen reader only a
 * `click`, and the choice from the list of a `select` only a `change`.
 */
const USES = ['pointerup', 'click', 'keydown', 'change'];

/**
 * Selects a pressed control, and the open list of a `select`, which the browser would close when a dialog opens. Finds no
 * list in browsers without `:open`. Only in `:is()`, it causes no error there.
 */
const IN_USE = '[data-pressed], select:is(:open)';

/** Knows when the guest has last used the app, since the first page that injects this service. */
@Injectable({ providedIn: 'root' })
export class GuestPause {
  private lastUse = -Infinity;

  constructor() {
    const note = () => (this.lastUse = performance.now());
    inject(NgZone).runOutsideAngular(() => {
      for (const type of USES) window.addEventListener(type, note, { capture: true });
    });
  }

  /** Waits until the guest sees the page, but hasn't used it for this time. */
  async begins(milliseconds = SECOND): Promise<void> {
    for (;;) {
      if (document.hidden || document.querySelector(IN_USE)) this.lastUse = performance.now();
      const rest = this.lastUse + milliseconds - performance.now();
      if (rest <= 0) return;
      await pause(rest);
    }
  }
}
