/**
 * Returns path, query and fragment of a page's URL if it is the callback page, otherwise `null`. Compares parsed URLs,
 * because other pages may have the callback's URL as a parameter.
 */
export function callbackRoute(page: string, callback?: string | null): string | null {
  if (!callback || !URL.canParse(page) || !URL.canParse(callback)) return null;
  const [one, other] = [new URL(page), new URL(callback)];
  const same = (['protocol', 'host', 'pathname'] as const).every((part) => one[part] === other[part]);
  return same ? one.pathname + one.search + one.hash : null;
}
