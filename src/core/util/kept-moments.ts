import { storeText } from './browser-storage';
import { platformNow } from './platform-time';
import { HOUR } from './within';

/** Stores times of events by id on this device. Reads storage each time, because other tabs change it too. */
export class KeptMoments {
  constructor(
    private readonly key: string,
    /** How long to keep each entry, in milliseconds. */
    private readonly lifetime = HOUR,
  ) {}

  /** All times of the platform's clock, in milliseconds since 1970. */
  all(): Record<string, number> {
    try {
      return (JSON.parse(localStorage.getItem(this.key) ?? '{}') ?? {}) as Record<string, number>;
    } catch {
      return {};
    }
  }

  /** Stores an entry, or removes it without a `moment`. A new entry also removes the expired ones. */
  set(id: string, moment?: number): void {
    const others = Object.entries(this.all()).filter(([, other]) => !moment || platformNow() - other < this.lifetime);
    storeText(localStorage, this.key, JSON.stringify({ ...Object.fromEntries(others), [id]: moment }));
  }
}
