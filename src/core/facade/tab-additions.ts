import { KeptMoments } from '../util/kept-moments';
import { platformNow } from '../util/platform-time';
import { MINUTE } from '../util/within';

/** After this time, another tab has stored what it has added. */
const RECENT = 2 * MINUTE;

/** Notes when each tab adds food, because all tabs of a guest share a basket. */
export class TabAdditions {
  private readonly moments = new KeptMoments('bag-additions', RECENT);
  private readonly tab = Math.random().toString(36).slice(2);

  /** Call this before an addition is sent. Also removes the old notes. */
  note(): void {
    this.moments.set(this.tab, platformNow());
  }

  /** Whether another tab may be adding food. */
  hasOther(): boolean {
    return Object.keys(this.moments.all()).some((tab) => tab !== this.tab);
  }
}
