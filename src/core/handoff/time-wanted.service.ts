import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';

/** Asks for the order at another time. */
@Injectable({ providedIn: 'root' })
export class TimeWantedService {
  private readonly actions = inject(AppStateActions);

  timeWanted(time: Parameters<AppStateActions['setTimeWanted']>[0]): Promise<void> {
    return this.actions.setTimeWanted(time);
  }
}
