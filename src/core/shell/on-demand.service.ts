import { Injectable, inject, signal } from '@angular/core';
import { MissingCode } from './missing-code.service';

/** Loads the code of what the guest has just tapped, such as a dialog. If it doesn't arrive, the guest is told. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly missingCode = inject(MissingCode);
  /** How many such pieces are still on their way. */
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
