const SOON_MS = 300;
const NEAR_PX = 30;

/** The pages and dialogs of the app, one over the other. */
const LAYERS = '.ion-page, ion-modal, ion-alert, ion-popover';

/**
 * Ignores the second tap of a double tap if another page or dialog lies under the finger by then, because the guest meant the
 * first one. All other taps count, and so do keys and screen readers, whose clicks have no `detail`. Returns what ends this.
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
    // Else a field would take the focus before the click.
    if (isSecond && !isPress) event.preventDefault();
  };
  const end = new AbortController();
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) {
    window.addEventListener(type, judge, { capture: true, signal: end.signal });
  }
  return () => end.abort();
}
