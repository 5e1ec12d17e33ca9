import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { onDemand } from '../util/on-demand';
import { tellConnectionLost } from './connection-lost';

/** Fetches the code of what the guest has just asked for, such as a dialog, and tells her when it doesn't come. */
@Injectable({ providedIn: 'root' })
export class OnDemand {
  private readonly actions = inject(AppStateActions);

  async fetch<T>(load: () => Promise<T>): Promise<T> {
    try {
      return await onDemand(load);
    } catch (failure) {
      tellConnectionLost(this.actions);
      throw failure;
    }
  }
}
