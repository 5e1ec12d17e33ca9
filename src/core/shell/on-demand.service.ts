import { Injectable, inject, signal } from '@angular/core';
import { MissingCode } from './missing-code.service';

/** Loads the code of what the guest has just tapped, such as a dialog. Informs the guest if that fails. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly missingCode = inject(MissingCode);
  /** The number of requests for code that are pending. */
  readonly awaited = signal(0);

  async fetch<T>(load: () => Promise<T>): Promise<T> {
    this.awaited.update((count) => count + 1);
    try {
      return await load();
    } catch (failure) {
      if (!(await this.missingCode.answer(failure))) throw failure;
      return await this.fetch(load);
    } finally {
      this.awaited.update((count) => count - 1);
    }
  }
}
