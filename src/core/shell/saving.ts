import { signal } from '@angular/core';
import { orderingFailure } from '../util/ordering-failure';
import { isHandled } from '../util/handled-failure';

/** Runs a step after a tap, and tracks its state. Ignores other taps meanwhile. */
export class Saving {
  readonly isRunning = signal(false);
  /** Why the last step failed, as text for the guest. */
  readonly failure = signal<string | null>(null);

  constructor(private readonly wordsFor = (failure: unknown) => orderingFailure(failure).message) {}

  /** Runs the step and returns whether it has succeeded. */
  async run(step: () => Promise<unknown>): Promise<boolean> {
    if (this.isRunning()) return false;
    this.isRunning.set(true);
    this.failure.set(null);
    try {
      await step();
      return true;
    } catch (failure) {
      this.failure.set(isHandled(failure) ? null : this.wordsFor(failure));
      return false;
    } finally {
      this.isRunning.set(false);
    }
  }
}
