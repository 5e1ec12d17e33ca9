import { keepText } from './browser-storage';

/** Where the id of one installation or browser profile stands, and that of one visit. */
export const TRACE = 'gv_trace_id';
const SESSION = 'gv_session_id';

/** The headers by which the platform's log finds the requests of a device. On a phone the id is made from the device's own identifier. */
export function traceHeaders(identifier?: string): Record<string, string> {
  const trace =
    localStorage.getItem(TRACE) ?? (identifier ? guidForm(btoa(identifier).replaceAll('=', '')) : randomId());
  const session = sessionStorage.getItem(SESSION) ?? randomId();
  keepText(localStorage, TRACE, trace);
  keepText(sessionStorage, TRACE, trace);
  keepText(sessionStorage, SESSION, session);
  return { 'x-gvapi-trace-id': trace, 'x-gvapi-session-id': session };
}

/** Browsers offer UUIDs on secure pages only. */
function randomId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))];
  return guidForm(bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(''));
}

/** Groups of 8, 4, 4, 4, 4 and 8 characters; the rest is dropped. */
function guidForm(text: string): string {
  const [, ...groups] = /^(.{0,8})(.{0,4})(.{0,4})(.{0,4})(.{0,4})(.{0,8})/.exec(text) ?? [];
  return groups.filter(Boolean).join('-');
}
