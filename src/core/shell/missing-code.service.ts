import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { storeText } from '../util/browser-storage';
import type { MissingFile } from '../util/load-file';
import { markAsHandled } from '../util/handled-failure';

declare global {
  /** Set by src/fetch-app.ts together with `loadFile()`. So it exists whenever `loadFile()` throws a `MissingFile`. */
  var recoverFile: typeof import('../util/recover-file').recoverFile;
}

/** Storage key: the time of a reload for missing code, after which the same guest continues. */
const RELOADED_AT = 'visit_goes_on';

/** Elements whose content a reload would lose. Frames contain card numbers. A search is quickly repeated. */
const FIELDS = 'input:not([inputmode=search]), textarea, iframe';

/** Decides what to do if code that the guest needs can't be loaded. */
@Injectable({ providedIn: 'root' })
export class MissingCode {
  private readonly location = inject(Location);
  /** The fields that the guest has changed, and what had the focus when the window lost it, such as a frame. */
  private changed = new WeakSet<EventTarget>();
  private isBusy = () => false;
  private isUnattended = () => false;

  constructor() {
    document.addEventListener('input', ({ target }) => this.changed.add(target!), { capture: true });
    window.addEventListener('blur', () => this.changed.add(document.activeElement ?? document));
  }

  /** Prevents a reload while `isBusy` returns `true`, for example while an order is sent. */
  waitWhile(isBusy: () => boolean): void {
    this.isBusy = isBusy;
  }

  /** Reloads the page without a tap while `isUnattended` returns `true` and code is missing. */
  reloadWhile(isUnattended: () => boolean): void {
    this.isUnattended = isUnattended;
  }

  /** Marks all fields as unchanged. Called when the platform has the guest's input. */
  forgetEntries(): void {
    this.changed = new WeakSet();
  }

  /**
   * Informs the guest if needed, and returns whether to load the code again. If the app reloads instead, it opens the
   * page at `url`, or else the current one, and the promise never settles. Returns `false` for any other failure.
   */
  async answer(failure: unknown, url?: string): Promise<boolean> {
    const missing = failure as MissingFile | null;
    if (missing?.name !== 'MissingFile') return false;
    const isWanted = await recoverFile(missing, {
      address: url && new URL(this.location.prepareExternalUrl(url), location.origin).href,
      isBusy: this.isBusy,
      hasEntries: this.hasEntries(),
      beforeReload: () => storeText(sessionStorage, RELOADED_AT, String(Date.now())),
      isUnattended: this.isUnattended,
    });
    // Prevents the caller from showing the failure again.
    if (!isWanted) markAsHandled(failure);
    return isWanted;
  }

  private hasEntries(): boolean {
    // Where the browser forbids storage, a reload would lose the bag.
    if (!(localStorage instanceof Storage)) return true;
    const fields = [...document.querySelectorAll<HTMLInputElement>(FIELDS)];
    return fields.some((field) => this.changed.has(field) && field.value !== '' && !!field.getClientRects().length);
  }
}

/** Whether the same guest continues after a reload for missing code. Returns `true` only once for each reload. */
export function takeReloadMark(): boolean {
  const since = Date.now() - Number(sessionStorage.getItem(RELOADED_AT));
  sessionStorage.removeItem(RELOADED_AT);
  return since < 60_000;
}
