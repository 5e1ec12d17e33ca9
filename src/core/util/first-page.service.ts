import { ApplicationRef, Injectable, NgZone, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, filter, firstValueFrom, fromEvent, merge, switchMap, take, timer } from 'rxjs';

/** One answer may lead to the next question, and after the last one the pictures come. */
const TO_SETTLE_MS = 500;
/** A platform that doesn't answer must not hold up the rest as well. */
const LONGEST_MS = 15_000;

/** The page with which the app starts. What it doesn't need itself waits for it, and leaves it the line and the processor. */
@Injectable({ providedIn: 'root' })
export class FirstPage {
  /** By which the guest came. She may have gone on before anybody looks. */
  readonly address = new URL(location.href);

  private readonly app = inject(ApplicationRef);
  private readonly pages = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));

  /** Done when the page has its data, or at the first touch: from then on there may be something to report. */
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
    return merge(...['pointerdown', 'keydown'].map((name) => fromEvent(document, name, { capture: true })));
  }
}
