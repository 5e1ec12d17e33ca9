import { Injectable, computed, inject, linkedSignal } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';

export type TimeChoice = 'asap' | 'later';

/** When the guest wants the food. All who ask for it, on a page or in a dialog, show the same answer. */
@Injectable({ providedIn: 'root' })
export class TimeWantedService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly isForNow = computed(() => !!this.state().basket?.inASAPMode());
  private readonly timeInBasket = computed(() => {
    const { basket } = this.state();
    return [basket?.id, this.isForNow(), basket?.timewanted?.valueOf()].join();
  });

  /** Begins anew when the basket gets another time. Until then the platform may not have what the guest has chosen. */
  readonly choice = linkedSignal<string, TimeChoice>({
    source: this.timeInBasket,
    computation: () => (this.isForNow() ? 'asap' : 'later'),
  });
  /** Whether the platform has taken the last choice. */
  isTaken = Promise.resolve(true);

  /** The order is for later, and nobody has said when: the kitchen would begin at once. */
  async isMissing(): Promise<boolean> {
    await this.isTaken;
    return this.choice() === 'later' && !this.state().basket?.timewanted;
  }

  /** Goes back to what the basket has. */
  giveUpChoice(): TimeChoice {
    this.choice.set(this.isForNow() ? 'asap' : 'later');
    return this.choice();
  }

  /** Asks for the order at another time. */
  timeWanted(time: Parameters<AppStateActions['setTimeWanted']>[0]): Promise<void> {
    return this.actions.setTimeWanted(time);
  }
}
