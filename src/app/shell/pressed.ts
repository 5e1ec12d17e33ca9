/** Selects controls that react to a tap. A text field also has a label around it, but shows the tap by its focus. */
const CONTROLS = `:is(a, button, [data-key]):not(:disabled, [aria-disabled="true"]),
  label:has(:enabled:is([type="radio"], [type="checkbox"]))`;

/** Selects the signs that a page or a dialog is opening: the progress line, or a page that isn't visible yet. */
const OPENING = '.on-way, .ion-page-invisible';

/** Until then, a short tap stays visible. */
const SEEN_MS = 100;

/**
 * Sets `data-pressed` on the control that the guest presses, until the finger scrolls, or until the page or dialog that the
 * control opens is visible. Browsers set `:active` late on touch screens, and remove it when the finger is lifted. The
 * styles are in states.css. Returns a function to stop this.
 */
export function markPressed(): () => void {
  let pressed: Element | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const clear = () => {
    clearTimeout(timer);
    pressed?.removeAttribute('data-pressed');
  };
  const press = ({ target }: Event) => {
    clear();
    pressed = target instanceof Element ? target.closest(CONTROLS) : null;
    pressed?.setAttribute('data-pressed', '');
  };
  const release = () => {
    clearTimeout(timer);
    timer = setTimeout(() => (document.querySelector(OPENING) ? release() : clear()), SEEN_MS);
  };
  const click = (event: MouseEvent) => {
    if (event.detail) return;
    // By a key or a screen reader, perhaps without the other events.
    press(event);
    release();
  };

  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('pointerdown', press, options);
  window.addEventListener('pointerup', release, options);
  window.addEventListener('pointercancel', clear, options);
  window.addEventListener('click', click, options);
  return () => end.abort();
}
