/**
 * Whether the window is that of a small phone, or the text so large that it makes one of any phone. Read it once, when the page
 * is made: an open keyboard makes each window lower.
 */
export function crampedWindow(): boolean {
  return matchMedia('(max-width: 22.4375em), (max-width: 1023px) and (max-height: 48em)').matches;
}
