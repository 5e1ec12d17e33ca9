import { Signal, afterNextRender, signal } from '@angular/core';

/**
 * Whether a page should render what is below the first screen of a phone. `true` after the first screen was painted, so
 * that the guest sees it sooner. A wide window shows everything at once.
 */
export function restOfPage(): Signal<boolean> {
  const isDue = signal(window.innerWidth >= 1024);
  if (!isDue()) afterNextRender(() => requestAnimationFrame(() => setTimeout(() => isDue.set(true))));
  return isDue;
}
