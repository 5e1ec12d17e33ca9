import { Injectable, NgZone, inject } from '@angular/core';
import { firstValueFrom, merge, timer } from 'rxjs';
import { MissingFile, isAnswered } from '../util/load-file';
import { MINUTE, SECOND } from '../util/within';
import { retryEvents } from './retry-events';

/** The longest pauses before the first retries. The `retryEvents` can cause an earlier retry. */
const FIRST_PAUSES = [3, 10, 30].map((seconds) => seconds * SECOND);

/** Loads code that the app needs as long as it runs. Doesn't inform the guest, who hasn't asked for it. */
@Injectable({ providedIn: 'root' })
export class LastingCode {
  private readonly retries = retryEvents();
  private readonly zone = inject(NgZone);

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
        const { name, status } = failure as MissingFile;
        if (name !== 'MissingFile' || (isAnswered(status) && ++responses > 1)) throw failure;
      }
      const next = merge(timer(FIRST_PAUSES[attempt] ?? MINUTE), this.retries);
      // The first page counts as loading while a timer runs in Angular's zone.
      await this.zone.runOutsideAngular(() => firstValueFrom(next));
    }
  }
}
