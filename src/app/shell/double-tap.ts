const SOON_MS = 300;
const NEAR_PX = 30;

/** Selects the pages and dialogs of the app. */
const LAYERS = '.ion-page, ion-modal, ion-alert, ion-popover';

interface Tap {
  time: number;
  x: number;
  y: number;
  path: string;
  layer: Element | null;
}

/**
 * Ignores the second tap of a double tap if another page has opened in between, because the guest meant the first page.
 * Clicks by keys and screen readers have no `detail`, and always count. Returns a function to stop this.
 */
export function ignoreDoubleTaps(): () => void {
  let last: Tap | undefined;
  let isSecond = false;
  const press = (event: PointerEvent) => {
    const tap = tapOf(event);
    isSecond = !!last && isOnNextPage(last, tap);
    if (isSecond) event.stopImmediatePropagation();
    else last = tap;
  };
  const follow = (event: MouseEvent) => {
    // The page may also change between the press and its click.
    const isElsewhere = !!last && tapOf(event).layer !== last.layer;
    if (!event.detail || !(isSecond || isElsewhere)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('pointerdown', press, options);
  // Otherwise a field would get the focus before the click.
  window.addEventListener('mousedown', follow, options);
  window.addEventListener('click', follow, options);
  return () => end.abort();
}

function tapOf({ timeStamp: time, clientX: x, clientY: y, target }: MouseEvent): Tap {
  return { time, x, y, path: location.pathname, layer: (target as Element).closest(LAYERS) };
}

function isOnNextPage(first: Tap, second: Tap): boolean {
  const isDouble = second.time - first.time <= SOON_MS && Math.hypot(second.x - first.x, second.y - first.y) <= NEAR_PX;
  return isDouble && second.path !== first.path && second.layer !== first.layer;
}
