import { KeptMoments } from '../util/kept-moments';
import { platformNow } from '../util/platform-time';
import { MINUTE } from '../util/within';

/** After this time, this tab has loaded what another tab has added. */
const RECENT = 2 * MINUTE;

/** Notes when each tab adds food, because all tabs of a guest share a basket. */
export class TabAdditions {
  private readonly moments = new KeptMoments('bag-additions', RECENT);
  private readonly tab = Math.random().toString(36).slice(2);

  /** Call this before an addition is sent. */
  note(): void {
    this.moments.set(this.tab, platformNow());
  }

  /** Whether another tab may have added food that this tab doesn't know. */
  hasOther(): boolean {
    const others = Object.entries(this.moments.all()).filter(([tab]) => tab !== this.tab);
    return others.some(([, moment]) => platformNow() - moment < RECENT);
  }
}
