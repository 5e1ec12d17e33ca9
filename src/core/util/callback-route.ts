import { parseUrl } from './parse-url';

/**
 * Returns path, query and fragment of a page's URL if it is the callback page, otherwise `null`. Compares parsed URLs,
 * because other pages may have the callback's URL as a parameter.
 */
export function callbackRoute(page: string, callback?: string | null): string | null {
  const [one, other] = [parseUrl(page), parseUrl(callback ?? '')];
  if (!one || !other) return null;
  const same = (['protocol', 'host', 'pathname'] as const).every((part) => one[part] === other[part]);
  return same ? one.pathname + one.search + one.hash : null;
}
