import type { Page } from '@playwright/test';

/** Moves that are right. */
const EXPECTED = [
  // The header after a sign-out, which waits for the platform.
  /: "Sign In" by \d+, 0 px/,
  // The on-screen keyboard of a kiosk lifts the page. Its code may still be loading when the guest taps a field.
  /, -?420 px/,
  // The menu after Back, where the dishes replace grey shapes.
  /\/menu\/.* by 0, 22 px/,
  // The font of headings arrives in the first second after the start of a kiosk.
  /^\/: .* by 0, -3\d px/,
];

/**
 * Collects the visible controls that move by 20 px or more by themselves: not within half a second after a tap, a key, or
 * the end of work that the guest has started, such as a sign-in.
 */
export async function watchMoves(page: Page): Promise<Set<string>> {
  const moves = new Set<string>();
  await page.exposeFunction('reportMove', (move: string) => {
    if (!EXPECTED.some((pattern) => pattern.test(move))) moves.add(move);
  });
  await page.addInitScript(reportMoves);
  return moves;
}

interface LayoutShift extends PerformanceEntry {
  hadRecentInput: boolean;
  sources: { node: Node | null; previousRect: DOMRect; currentRect: DOMRect }[];
}

/** Runs in the page. */
function reportMoves() {
  const CONTROL = 'a[href], button, input, select, textarea, label, [role=button]';
  const BUSY = 'button[aria-busy=true], default-busy';
  const { reportMove } = window as unknown as { reportMove: (move: string) => void };

  let isBusy = false;
  let busyUntil = -Infinity;
  // No timer, because some journeys let a day pass in a moment.
  new MutationObserver(() => {
    const wasBusy = isBusy;
    isBusy = !!document.querySelector(BUSY);
    if (wasBusy && !isBusy) busyUntil = Date.now();
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['aria-busy'] });
  const isAnswer = () => isBusy || Date.now() - busyUntil < 500;

  /** Whether no other page or dialog covers the control. */
  const isOnTop = (control: Element) => {
    const { x, y, width, height } = control.getBoundingClientRect();
    const top = document.elementFromPoint(x + width / 2, y + height / 2);
    return control.contains(top) || !!top?.contains(control);
  };
  const check = ({ node, previousRect: before, currentRect: now }: LayoutShift['sources'][number]) => {
    const element = node instanceof Element ? node : node?.parentElement;
    const control = element?.closest(CONTROL) ?? element?.querySelector(CONTROL);
    const [right, down] = [Math.round(now.x - before.x), Math.round(now.y - before.y)];
    const wasVisible = before.width && before.height && now.height;
    if (!control || !wasVisible || Math.max(Math.abs(right), Math.abs(down)) < 20 || !isOnTop(control)) return;
    const name = control.getAttribute('aria-label') ?? control.textContent?.trim().replace(/\s+/g, ' ').slice(0, 40);
    reportMove(`${location.pathname}: "${name}" by ${right}, ${down} px`);
  };
  new PerformanceObserver((list) => {
    const shifts = (list.getEntries() as LayoutShift[]).filter(({ hadRecentInput }) => !hadRecentInput && !isAnswer());
    shifts.flatMap(({ sources }) => sources).forEach(check);
  }).observe({ type: 'layout-shift', buffered: true });
}
