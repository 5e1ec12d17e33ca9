import { Injectable, inject } from '@angular/core';
import { CONNECTION_LOST, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { keepText } from '../util/browser-storage';

/** So long a guest waits to hear why nothing opens. */
const PATIENCE_MS = 5000;

/** Where this visit began. The host's document for that page names the same files as the one that is open, or other ones. */
const BEGINNING = location.origin + location.pathname;

/** Names the releases that this tab has left, so that it never goes in circles between two hosts. */
const LEFT = 'left_releases';

/** The moment at which a visit was sent into a new start, for that start alone. */
const GOES_ON = 'visit_goes_on';

/**
 * What follows when code that the guest has asked for doesn't come. A new release may have taken its place on the host: then the
 * app begins anew by itself, on the same page and with the same bag. Else she is told of the connection.
 */
@Injectable({ providedIn: 'root' })
export class MissingCode {
  private readonly actions = inject(AppStateActions);
  private isBusy = () => false;

  /** Nothing begins anew while this is so, as when an order is on its way. */
  waitWhile(isBusy: () => boolean): void {
    this.isBusy = isBusy;
  }

  /**
   * `address` is the page that the guest wants. `isStuck` when she has tried before: some browsers remember the failure of a
   * file, and then only a new start helps, be it of the same release.
   */
  async answer({ address = location.href, isStuck = false } = {}): Promise<void> {
    const today = this.isBusy() ? undefined : await documentOfToday();
    // An order may have been sent while the host was asked.
    const mayBegin = today !== undefined && !this.isBusy();
    if (!mayBegin || !(leaveRelease(today) || isStuck)) return void tellGuest(this.actions, CONNECTION_LOST);
    keepText(sessionStorage, GOES_ON, String(Date.now()));
    if (address === location.href) location.reload();
    else location.assign(address);
  }
}

/** Whether this start only goes on with a visit, so that the same guest stands there. True once. */
export function goesOnWithVisit(): boolean {
  const since = Date.now() - Number(sessionStorage.getItem(GOES_ON));
  sessionStorage.removeItem(GOES_ON);
  return since < 60_000;
}

/** The document with which this visit began, as the host gives it now. Nothing when there is no answer. */
export async function documentOfToday(): Promise<string | undefined> {
  try {
    const answer = await fetch(BEGINNING, { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
    return answer.ok ? await answer.text() : undefined;
  } catch {
    return undefined;
  }
}

/** Whether the host has another release by now, which this tab should go over to. True once for each release. */
function leaveRelease(today: string): boolean {
  const files = [...document.querySelectorAll('script[type="module"][src], link[rel="modulepreload"]')];
  const names = files.map((file) => file.getAttribute('src') ?? file.getAttribute('href') ?? '');
  const replaced = names.find((name) => !today.includes(name));
  const left = sessionStorage.getItem(LEFT) ?? '';
  // A browser that forbids the storages would lose the bag on the way.
  if (!replaced || left.includes(replaced) || !(localStorage instanceof Storage)) return false;
  keepText(sessionStorage, LEFT, `${left} ${replaced}`);
  return true;
}
