const GUEST_EVENTS = ['click', 'keydown', 'submit', 'change', 'input'];

/** Whether the code that calls this runs at a tap or key, and not later, for example after a request. */
export function isAnsweringGuest(): boolean {
  return GUEST_EVENTS.includes(window.event?.type ?? '');
}
