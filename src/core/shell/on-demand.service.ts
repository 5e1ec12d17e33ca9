import { Injectable, inject, signal } from '@angular/core';
import { onDemand } from '../util/on-demand';
import { MissingCode } from './missing-code.service';

/** Fetches the code of what the guest has just asked for, such as a dialog, and tells her when it doesn't come. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly missingCode = inject(MissingCode);
  /** How many such pieces are still on their way. */
  readonly awaited = signal(0);

  async fetch<T>(load: () => Promise<T>): Promise<T> {
    this.awaited.update((count) => count + 1);
    try {
      return await onDemand(load);
    } catch (failure) {
      await this.missingCode.answer();
      throw failure;
    } finally {
      this.awaited.update((count) => count - 1);
    }
  }
}
