import { keepText } from './browser-storage';
import { HOUR } from './within';

/** Keeps on this device when something happened, by its id. Reads storage each time, because other tabs write there, too. */
export class KeptMoments {
  constructor(private readonly key: string) {}

  /** In milliseconds since 1970. */
  all(): Record<string, number> {
    try {
      return (JSON.parse(localStorage.getItem(this.key) ?? '{}') ?? {}) as Record<string, number>;
    } catch {
      return {};
    }
  }

  /** Without a moment, the entry is removed. A new entry replaces those that are older than an hour. */
  set(id: string, moment?: number): void {
    const others = Object.entries(this.all()).filter(([, other]) => !moment || Date.now() - other < HOUR);
    keepText(localStorage, this.key, JSON.stringify({ ...Object.fromEntries(others), [id]: moment }));
  }
}
