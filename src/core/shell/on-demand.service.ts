import { Injectable, inject } from '@angular/core';
import { CONNECTION_LOST, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { onDemand } from '../util/on-demand';

/** Fetches the code of what the guest has just asked for, such as a dialog, and tells her when it doesn't come. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly actions = inject(AppStateActions);

  async fetch<T>(load: () => Promise<T>): Promise<T> {
    try {
      return await onDemand(load);
    } catch (failure) {
      void tellGuest(this.actions, CONNECTION_LOST);
      throw failure;
    }
  }
}
