import { InjectionToken } from '@angular/core';

/**
 * Hides the header and the menu drawer if the URL's parameter `noHeader` has any value, for apps that show the site in
 * their own frame. Read at the start, because later URLs don't have the parameter.
 */
export const NO_HEADER = new InjectionToken<string | null>('noHeader', {
  providedIn: 'root',
  factory: () => parameterOfAddress('noHeader'),
});

/** Returns a parameter of the browser's URL, which the router may not know yet. */
export function parameterOfAddress(name: string): string | null {
  return new URLSearchParams(location.href.split('?')[1]).get(name);
}
