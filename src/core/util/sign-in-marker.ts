import { storeText } from './browser-storage';

const MARKER = 'gorvel-social-sign-in';
/** How long a guest may take at the other service. */
const FRESH_MS = 600_000;

/**
 * Remembers that a sign-in with another service was started on this device. Otherwise any link could sign a guest in to
 * a stranger's account. Uses local storage, because the service's app may return in a new tab. Also stores the URL's
 * `state`, which the service sends back.
 */
export function setSignInMarker(page: string): void {
  const state = new URL(page, location.href).searchParams.get('state') ?? '';
  storeText(localStorage, MARKER, `${Date.now()} ${state}`);
}

/** Whether a sign-in was started here recently. Removes the marker, so it is valid only once. */
export function takeSignInMarker(): boolean {
  return takeState() !== null;
}

/** Returns whether a received code or token belongs to the sign-in that was started here. Removes the marker. */
export function acceptReturn(returnedState?: string): boolean {
  const state = takeState();
  return state === '' || (!!state && state === returnedState);
}

/** Returns the marker's `state`, which may be empty; `null` if there is no recent marker. */
function takeState(): string | null {
  const [, time, state] = /^(\d+) ?(.*)$/.exec(localStorage.getItem(MARKER) ?? '') ?? [];
  localStorage.removeItem(MARKER);
  const age = Date.now() - Number(time);
  return age >= 0 && age < FRESH_MS ? state : null;
}
