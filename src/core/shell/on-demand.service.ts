import { Injectable, inject, signal } from '@angular/core';
import { CONNECTION_LOST, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { onDemand } from '../util/on-demand';

/** Fetches the code of what the guest has just asked for, such as a dialog, and tells her when it doesn't come. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly actions = inject(AppStateActions);
  /** How many such pieces are still on their way. */
  readonly awaited = signal(0);

  async fetch<T>(load: () => Promise<T>): Promise<T> {
    this.awaited.update((count) => count + 1);
    try {
      return await onDemand(load);
    } catch (failure) {
      void tellGuest(this.actions, CONNECTION_LOST);
      throw failure;
    } finally {
      this.awaited.update((count) => count - 1);
    }
  }
}
