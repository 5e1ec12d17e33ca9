import { CoreEnvironment } from '../settings/core-environment';

/** What helps when the platform doesn't answer. Whoever stands at a kiosk has no connection to check, but people around. */
export function connectionHelp(): string {
  return CoreEnvironment.isKiosk
    ? 'Please try again in a moment, or order at the counter.'
    : 'Check your connection, then try again.';
}
