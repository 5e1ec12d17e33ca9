const SOON_MS = 300;
const NEAR_PX = 30;

/** Selects the pages and dialogs of the app. */
const LAYERS = '.ion-page, ion-modal, ion-alert, ion-popover';

/**
 * Ignores the second tap of a double tap if another page or dialog has opened in between, because the guest meant the
 * first one. Clicks by keys and screen readers have no `detail`, and always count. Returns a function to stop this.
 */
export function ignoreDoubleTaps(): () => void {
  let last = { time: -Infinity, x: 0, y: 0, layer: null as Element | null };
  let isSecond = false;
  const judge = (event: MouseEvent) => {
    const { type, detail, timeStamp: time, clientX: x, clientY: y, target } = event;
    const isPress = type === 'pointerdown';
    if (!isPress && !detail) return;
    const layer = (target as Element).closest(LAYERS);
    const isNear = Math.hypot(x - last.x, y - last.y) <= NEAR_PX;
    // The page may also change between the press and its click.
    isSecond = (isSecond && !isPress) || (layer !== last.layer && isNear && time - last.time <= SOON_MS);
    if (isSecond) event.stopImmediatePropagation();
    else if (isPress) last = { time, x, y, layer };
    // Otherwise a field would get the focus before the click.
    if (isSecond && !isPress) event.preventDefault();
  };
  const end = new AbortController();
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) {
    window.addEventListener(type, judge, { capture: true, signal: end.signal });
  }
  return () => end.abort();
}
