import { nextFrame, pause } from '../util/pause';

/** Until then, a tap can't be meant for the dialog, because the guest didn't expect it. */
const SEEN_MS = 400;
/** Until then, a finger may land that was already on its way when the dialog appeared. */
const LANDED_MS = 600;

/**
 * Ignores the first taps on a dialog that opens without one, because the guest aimed them at the page. With
 * `reachPage`, the page gets those by which the guest can't have meant the dialog: at first all of them, then those beside
 * it. Resolves when the dialog gets taps. Keys and screen readers can use it at once. The styles are in overlays.css.
 */
export async function ignoreEarlyTaps(dialog: HTMLElement, { reachPage = false } = {}): Promise<void> {
  dialog.dataset['taps'] = reachPage ? 'reach-page' : 'ignored';
  await new Promise((opens) => dialog.addEventListener('willPresent', opens, { once: true }));
  let end = Infinity;
  // A busy phone handles a tap late, and shows the dialog late. Clicks by keys and screen readers have no `detail`.
  const check = (tap: MouseEvent) => tap.detail && tap.timeStamp < end && tap.stopPropagation();
  dialog.addEventListener('click', check, { capture: true });
  await nextFrame();
  end = performance.now() + LANDED_MS;
  // A finger that is pressing the page's control means it, so its click must also reach the page.
  const release = async () => {
    while (reachPage && document.querySelector('[data-pressed]')) await pause(SEEN_MS / 10);
  };
  await pause(SEEN_MS);
  await release();
  dialog.dataset['taps'] = reachPage ? 'reach-page-beside' : 'ignored';
  await pause(LANDED_MS - SEEN_MS);
  await release();
  delete dialog.dataset['taps'];
}
