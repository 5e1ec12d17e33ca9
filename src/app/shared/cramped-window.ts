/**
 * Whether the window is small, or the text so large that there is as little room. Call this once, when the page is
 * created, because an open keyboard makes every window low.
 */
export function crampedWindow(): boolean {
  return matchMedia('(max-width: 22.4375em), (max-width: 1023px) and (max-height: 48em)').matches;
}
