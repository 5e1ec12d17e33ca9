import { Injectable, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { MissingCode } from './missing-code.service';
import { stayCheck } from './stay-check';

/** Loads code for which the guest waits, such as a dialog. Informs the guest if that fails. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly missingCode = inject(MissingCode);
  private readonly router = inject(Router);
  /** The number of requests for code that are pending. */
  readonly awaited = signal(0);

  /** If the app has to reload, it opens the page at `url`, unless the guest has left the current one. */
  async fetch<T>(load: () => Promise<T>, url?: string): Promise<T> {
    const isOnPage = stayCheck(this.router);
    this.awaited.update((count) => count + 1);
    try {
      return await load();
    } catch (failure) {
      const wanted = isOnPage() ? url : undefined;
      if (!(await this.missingCode.answer(failure, wanted))) throw failure;
      return await this.fetch(load, wanted);
    } finally {
      this.awaited.update((count) => count - 1);
    }
  }
}
