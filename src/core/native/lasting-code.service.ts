import { Injectable, NgZone, inject } from '@angular/core';
import { Observable, exhaustMap, filter, firstValueFrom, interval, merge, share, timer } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { MissingFile, isAnswered, statusOf } from '../util/load-file';
import { MINUTE, SECOND } from '../util/within';
import { retryEvents } from './retry-events';

/** The longest pauses before the first retries. The `retryEvents` can cause an earlier retry. */
const FIRST_PAUSES = [3, 10, 30].map((seconds) => seconds * SECOND);
const CHECK_HOST_EVERY = 5 * SECOND;

/** Loads code that the app needs as long as it runs. Doesn't inform the guest, who hasn't asked for it. */
@Injectable({ providedIn: 'root' })
export class LastingCode {
  private readonly retries = retryEvents();
  private readonly zone = inject(NgZone);
  /** Sends a small request every few seconds, and emits when the host responds. All pending loads share the requests. */
  private readonly hostResponses = interval(CHECK_HOST_EVERY).pipe(
    exhaustMap(() => statusOf([])),
    filter(isAnswered),
    share(),
  );

  /**
   * Repeats `load` while files are missing. Rejects after two failures with a response of the host (`isAnswered`),
   * because then only a reload helps: a new release has other files, or the browser keeps the first failure.
   */
  async fetch<T>(load: () => Promise<T>): Promise<T> {
    let responses = 0;
    for (let attempt = 0; ; attempt++) {
      try {
        return await load();
      } catch (failure) {
        const missing = failure as MissingFile;
        if (missing.name !== 'MissingFile' || (isAnswered(missing.status) && ++responses > 1)) throw failure;
        await this.waitAfter(attempt, missing);
      }
    }
  }

  private async waitAfter(attempt: number, { file, status }: MissingFile): Promise<void> {
    const events = [timer(FIRST_PAUSES[attempt] ?? MINUTE), this.retries];
    // Guests at a kiosk can't type until this service has loaded the keyboard. Don't rely on `retries` there, because
    // many connections are lost and restored without an event.
    if (CoreEnvironment.isKiosk && !status) events.push(this.returnOf(file));
    // The first page counts as loading while a timer runs in Angular's zone.
    await this.zone.runOutsideAngular(() => firstValueFrom(merge(...events)));
  }

  /** Emits when the host can send the file again. */
  private returnOf(file: string): Observable<unknown> {
    return this.hostResponses.pipe(
      exhaustMap(() => statusOf([file])),
      filter(isAnswered),
    );
  }
}
