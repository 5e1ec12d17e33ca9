import { ignoreDoubleTaps } from './double-tap';
import { markPressed } from './pressed';

/** Ignores hasty taps, and marks the control that the guest presses. Call this once, before the guest can tap. */
export function watchTaps(): void {
  ignoreDoubleTaps();
  markPressed();
}
