/**
 * Selects the buttons that spend money or points, and the alerts that ask a question. The attribute's value is the amount,
 * if it can change: `[attr.data-final]="basket()?.total ?? ''"`.
 */
const FINAL = '[data-final]';

/** The shortest time in which a guest can read an amount or a question. */
export const TO_READ_MS = 1000;

/** Selects pages behind another page or a dialog, and pages that Ionic has rendered, but not shown yet. */
const BEHIND = '[aria-hidden="true"], .ion-page-invisible';

/** The amount of each button, and since when it has been visible. */
const seen = new WeakMap<Element, { amount?: string; since: number }>();

/**
 * Notes which final buttons are visible. Call this regularly, because no event reports this. A button that was visible long
 * enough stays known while the guest scrolls or uses a phone's keyboard, but not behind another page or a dialog.
 */
export function watchFinalButtons(): void {
  const now = performance.now();
  for (const button of document.querySelectorAll<HTMLElement>(FINAL)) {
    const { final: amount } = button.dataset;
    const known = seen.get(button);
    const isKnown = known?.amount === amount;
    const isBehind = !!button.closest(BEHIND);
    if (isBehind || !isVisible(button)) {
      if (!isKnown || isBehind || now - known!.since < TO_READ_MS) seen.delete(button);
    } else if (!isKnown) {
      seen.set(button, { amount, since: now });
    }
  }
}

/** Returns since when the final button or the question around the element can be read. `undefined` if there is none. */
export function finalAround(element: Element): { since: number; isQuestion: boolean } | undefined {
  const final = element.closest(FINAL);
  return final ? { since: seen.get(final)?.since ?? Infinity, isQuestion: !final.matches('button') } : undefined;
}

function isVisible(button: Element): boolean {
  const { x, y, width, height } = button.getBoundingClientRect();
  return [0.5, 0.1, 0.9].some((part) => button.contains(document.elementFromPoint(x + width / 2, y + height * part)));
}
