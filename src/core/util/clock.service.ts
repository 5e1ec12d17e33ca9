import { DestroyRef, Injectable, NgZone, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable, fromEvent, merge } from 'rxjs';
import { Dayjs, minute, nowAt } from './date';
import { Logger } from './logger.service';

const MINUTE = 60_000;

/**
 * One second late, because at the exact second of opening or closing, the checks of the hours contradict each other.
 */
const lateTime = () => Date.now() - 1000;

/** Updates the signals that depend on `nowAt()`. For tests, `getNow()` can return a fixed time. */
@Injectable({ providedIn: 'root' })
export class Clock {
  /** Whether `getNow()` always returns `DEBUG_TIME_TRAVEL_TO`. */
  DEBUG = false;
  DEBUG_TIME_TRAVEL_TO = nowAt().startOf('day').hour(6);

  private readonly zone = inject(NgZone);
  private readonly destroyRef = inject(DestroyRef);
  private readonly logger = new Logger('Clock');

  /**
   * Updates `minute` once a minute, and when the app is shown again or `resumed` emits, because timers stop in the
   * background.
   */
  start(resumed: Observable<void>): void {
    let next: ReturnType<typeof setTimeout>;
    // Inside the zone, each update would trigger change detection.
    const update = () =>
      this.zone.runOutsideAngular(() => {
        clearTimeout(next);
        next = setTimeout(update, MINUTE - (lateTime() % MINUTE));
        minute.set(Math.floor(lateTime() / MINUTE));
      });
    merge(resumed, fromEvent(document, 'visibilitychange')).pipe(takeUntilDestroyed(this.destroyRef)).subscribe(update);
    this.destroyRef.onDestroy(() => clearTimeout(next));
    update();
  }

  getNow(): Dayjs {
    if (!this.DEBUG) return nowAt();
    this.logger.log(`The clock is stopped at ${this.DEBUG_TIME_TRAVEL_TO.format()}`);
    return this.DEBUG_TIME_TRAVEL_TO;
  }
}
