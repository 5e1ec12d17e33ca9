import { keepText } from './browser-storage';

const MARKER = 'gorvel-social-sign-in';
/** So long somebody may take on the pages of an outside service. */
const FRESH_MS = 600_000;

/**
 * Notes that a sign-in at an outside service begins on this device. Without the note any link could sign a visitor in to the
 * account of whoever made it. It lies in local storage, for the service's own app may come back in a new tab. The address of the
 * service may carry a `state`, which only whoever has gone there knows: the note keeps it.
 */
export function setSignInMarker(page: string): void {
  const state = new URL(page, location.href).searchParams.get('state') ?? '';
  keepText(localStorage, MARKER, `${Date.now()} ${state}`);
}

/** Whether somebody here has begun such a sign-in a short while ago, whatever came of it. Each note is good for one return. */
export function takeSignInMarker(): boolean {
  return takeState() !== null;
}

/** Whether a code or a token that has come belongs to that very sign-in. */
export function isOwnReturn(params: { state?: string }): boolean {
  const state = takeState();
  return state === '' || (!!state && state === params.state);
}

/** The state of a note that is fresh, empty where the address had none. */
function takeState(): string | null {
  const [, time, state] = /^(\d+) ?(.*)$/.exec(localStorage.getItem(MARKER) ?? '') ?? [];
  localStorage.removeItem(MARKER);
  const age = Date.now() - Number(time);
  return age >= 0 && age < FRESH_MS ? state : null;
}
