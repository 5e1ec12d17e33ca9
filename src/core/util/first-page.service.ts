import { ApplicationRef, Injectable, NgZone, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, delay, filter, firstValueFrom, fromEvent, merge, switchMap, take, timer } from 'rxjs';

/** How long to wait after the last response, because it may cause another request or load images. */
const TO_SETTLE_MS = 500;
/** The longest wait if the platform doesn't respond. */
const LONGEST_MS = 15_000;
/** The time from the first touch until the guest sees its result. Meanwhile, other code would delay it. */
const TO_REACT_MS = 300;

/** The page with which the app starts. Other code waits for `isThere`, so that this page loads faster. */
@Injectable({ providedIn: 'root' })
export class FirstPage {
  /** The URL at the start. The guest may soon open another page. */
  readonly address = new URL(location.href);

  private readonly app = inject(ApplicationRef);
  private readonly pages = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));

  /**
   * Resolves when the page has its data, or after `LONGEST_MS`. Also resolves soon after the first tap or key, so that
   * analytics starts and can report it.
   */
  readonly isThere: Promise<unknown> = inject(NgZone).runOutsideAngular(() =>
    firstValueFrom(merge(this.settled(), this.touched(), timer(LONGEST_MS))),
  );

  private settled() {
    return this.pages.pipe(
      take(1),
      switchMap(() => this.app.isStable),
      debounceTime(TO_SETTLE_MS),
      filter(Boolean),
    );
  }

  private touched() {
    const touches = merge(...['pointerdown', 'keydown'].map((name) => fromEvent(document, name, { capture: true })));
    // The guest may already use the outline in index.html while the page is still loading.
    return touches.pipe(
      filter(() => !document.getElementById('outline')),
      delay(TO_REACT_MS),
    );
  }
}
