import { Injectable } from '@angular/core';
import { keepText } from '../util/browser-storage';
import type { MissingFile } from '../util/load-file';
import { markAsStrangers } from '../util/strangers-failure';

declare global {
  /** Set by src/fetch-app.ts, like `loadFile()`, which alone throws a `MissingFile`. */
  var recoverFile: typeof import('../util/recover-file').recoverFile;
}

/** The moment at which a visit was sent into a new start, for that start alone. */
const GOES_ON = 'visit_goes_on';

/** What a reload would lose the content of. Card numbers are typed into frames; a place is quickly searched for again. */
const FIELDS = 'input:not([inputmode=search]), textarea, iframe';

/** Decides what follows when code that the guest needs is missing. */
@Injectable({ providedIn: 'root' })
export class MissingCode {
  /** The fields in which the guest has typed or chosen something, and the frames that had the focus. */
  private changed = new WeakSet<EventTarget>();
  private isBusy = () => false;

  constructor() {
    document.addEventListener('input', ({ target }) => this.changed.add(target!), { capture: true });
    window.addEventListener('blur', () => this.changed.add(document.activeElement!));
  }

  /** The page doesn't reload while this is so, as when an order is on its way. */
  waitWhile(isBusy: () => boolean): void {
    this.isBusy = isBusy;
  }

  /** For entries that the platform has. */
  forgetEntries(): void {
    this.changed = new WeakSet();
  }

  /**
   * Returns whether to load the code again, after the guest was told. The page may reload at `address` instead, and then the
   * promise never settles. False for any other failure.
   */
  async answer(failure: unknown, address?: string): Promise<boolean> {
    const missing = failure as MissingFile | null;
    if (missing?.name !== 'MissingFile') return false;
    const isWanted = await recoverFile(missing, {
      address,
      isBusy: this.isBusy,
      hasEntries: this.hasEntries(),
      beforeReload: () => keepText(sessionStorage, GOES_ON, String(Date.now())),
    });
    // No caller tells the guest a second time.
    if (!isWanted) markAsStrangers(failure);
    return isWanted;
  }

  private hasEntries(): boolean {
    // Where the browser forbids storage, a reload would lose the bag.
    if (!(localStorage instanceof Storage)) return true;
    const fields = [...document.querySelectorAll<HTMLInputElement>(FIELDS)];
    return fields.some((field) => this.changed.has(field) && field.value !== '' && !!field.getClientRects().length);
  }
}

/** Whether this start only goes on with a visit, so that the same guest stands there. True once. */
export function goesOnWithVisit(): boolean {
  const since = Date.now() - Number(sessionStorage.getItem(GOES_ON));
  sessionStorage.removeItem(GOES_ON);
  return since < 60_000;
}
