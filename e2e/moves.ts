import type { Page } from '@playwright/test';

/** Collects the controls that move by 20 px or more, without a tap or key in the half second before. */
export async function watchMoves(page: Page): Promise<Set<string>> {
  const moves = new Set<string>();
  await page.exposeFunction('reportMove', (move: string) => moves.add(move));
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
  const { reportMove } = window as unknown as { reportMove: (move: string) => void };
  new PerformanceObserver((list) => {
    for (const { hadRecentInput, sources } of list.getEntries() as LayoutShift[]) {
      for (const { node, previousRect: before, currentRect: now } of hadRecentInput ? [] : sources) {
        const element = node instanceof Element ? node : node?.parentElement;
        const control = element?.closest(CONTROL) ?? element?.querySelector(CONTROL);
        const [right, down] = [Math.round(now.x - before.x), Math.round(now.y - before.y)];
        const wasVisible = before.width && before.height && now.height;
        if (!control || !wasVisible || Math.max(Math.abs(right), Math.abs(down)) < 20) continue;
        const name =
          control.getAttribute('aria-label') ?? control.textContent?.trim().replace(/\s+/g, ' ').slice(0, 40);
        reportMove(`${location.pathname}: "${name}" by ${right}, ${down} px`);
      }
    }
  }).observe({ type: 'layout-shift', buffered: true });
}
