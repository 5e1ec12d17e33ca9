import { CoreEnvironment } from '../settings/core-environment';

/** Returns what a guest can do if there is no response. At a kiosk, they can't check the connection. */
export function connectionHelp(): string {
  return CoreEnvironment.isKiosk
    ? 'Please try again in a moment, or order at the counter.'
    : 'Check your connection, then try again.';
}
