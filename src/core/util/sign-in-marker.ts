import { keepText } from './browser-storage';

const MARKER = 'gorvel-social-sign-in';
/** So long somebody may take on the pages of an outside service. */
const FRESH_MS = 600_000;

/**
 * Notes that a sign-in at an outside service begins on this device. Without the note any link could sign a visitor in to the
 * account of whoever made it. It lies in local storage, for the service's own app may come back in a new tab.
 */
export function setSignInMarker(): void {
  keepText(localStorage, MARKER, String(Date.now()));
}

/** Whether somebody here has begun such a sign-in a short while ago. Each note is good for one return. */
export function takeSignInMarker(): boolean {
  const age = Date.now() - Number(localStorage.getItem(MARKER) ?? NaN);
  localStorage.removeItem(MARKER);
  return age >= 0 && age < FRESH_MS;
}
