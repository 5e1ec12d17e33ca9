import { InjectionToken } from '@angular/core';

/**
 * Any text of this parameter hides the header, and the menu drawer with it: other apps show the site inside their own frame. The
 * address with which the app was opened decides, for later pages have no such parameter.
 */
export const NO_HEADER = new InjectionToken<string | null>('noHeader', {
  providedIn: 'root',
  factory: () => parameterOfAddress('noHeader'),
});

/** One parameter of the address in the browser, which the router may not know yet. */
export function parameterOfAddress(name: string): string | null {
  return new URLSearchParams(location.href.split('?')[1]).get(name);
}
