import { signal } from '@angular/core';
import { orderingFailure } from '../util/ordering-failure';
import { isStrangers } from '../util/strangers-failure';

/** What a form or a dialog waits for after a tap. While it runs, another tap does nothing. */
export class Saving {
  readonly isRunning = signal(false);
  /** Why the last step failed, in words for the guest. */
  readonly failure = signal<string | null>(null);

  constructor(private readonly wordsFor = (failure: unknown) => orderingFailure(failure).message) {}

  /** Tells whether the step has succeeded. */
  async run(step: () => Promise<unknown>): Promise<boolean> {
    if (this.isRunning()) return false;
    this.isRunning.set(true);
    this.failure.set(null);
    try {
      await step();
      return true;
    } catch (failure) {
      this.failure.set(isStrangers(failure) ? null : this.wordsFor(failure));
      return false;
    } finally {
      this.isRunning.set(false);
    }
  }
}
