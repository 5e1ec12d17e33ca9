import { Injectable, computed, inject, linkedSignal } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';

export type TimeChoice = 'asap' | 'later';

/** The choice between ASAP and a later time, which pages and dialogs share. */
@Injectable({ providedIn: 'root' })
export class TimeWantedService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly isForNow = computed(() => !!this.state().basket?.inASAPMode());
  private readonly timeInBasket = computed(() => {
    const { basket } = this.state();
    return [basket?.id, this.isForNow(), basket?.timewanted?.valueOf()].join();
  });

  /** Reset when the basket's time changes. Until then, the platform may not have this choice. */
  readonly choice = linkedSignal<string, TimeChoice>({
    source: this.timeInBasket,
    computation: () => (this.isForNow() ? 'asap' : 'later'),
  });
  /** Whether the platform has accepted the last choice. */
  isAccepted = Promise.resolve(true);

  /** Whether the guest has chosen "later", but the basket has no time yet. */
  async needsTime(): Promise<boolean> {
    await this.isAccepted;
    return this.choice() === 'later' && !this.state().basket?.timewanted;
  }

  /** Resets the choice to the basket's time. */
  resetChoice(): TimeChoice {
    this.choice.set(this.isForNow() ? 'asap' : 'later');
    return this.choice();
  }

  /** Changes the time of the order. */
  timeWanted(time: Parameters<AppStateActions['setTimeWanted']>[0]): Promise<void> {
    return this.actions.setTimeWanted(time);
  }
}
