import { storeText } from './browser-storage';

/** The storage keys of two ids: of the installation or browser profile, and of the visit. */
export const TRACE = 'gv_trace_id';
const SESSION = 'gv_session_id';

/**
 * Returns the headers that identify a device in the platform's log. On a phone, the id is computed from the device's
 * own.
 */
export function traceHeaders(identifier?: string): Record<string, string> {
  const trace =
    localStorage.getItem(TRACE) ?? (identifier ? guidForm(btoa(identifier).replaceAll('=', '')) : randomId());
  const session = sessionStorage.getItem(SESSION) ?? randomId();
  storeText(localStorage, TRACE, trace);
  storeText(sessionStorage, TRACE, trace);
  storeText(sessionStorage, SESSION, session);
  return { 'x-gvapi-trace-id': trace, 'x-gvapi-session-id': session };
}

/** Returns a UUID. On insecure pages, where browsers provide none, the groups of digits are different. */
export function randomId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))];
  return guidForm(bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(''));
}

/** Formats the text in groups of 8, 4, 4, 4, 4 and 8 characters. Drops the rest. */
function guidForm(text: string): string {
  const [, ...groups] = /^(.{0,8})(.{0,4})(.{0,4})(.{0,4})(.{0,4})(.{0,8})/.exec(text) ?? [];
  return groups.filter(Boolean).join('-');
}
