/**
 * The app's own part of a page's address when that page is the callback, else null. The addresses are compared by their
 * parts: other pages may well carry the callback's address as a parameter.
 */
export function callbackRoute(page: string, callback?: string | null): string | null {
  if (!callback || !URL.canParse(page) || !URL.canParse(callback)) return null;
  const [one, other] = [new URL(page), new URL(callback)];
  const same = (['protocol', 'host', 'pathname'] as const).every((part) => one[part] === other[part]);
  return same ? one.pathname + one.search + one.hash : null;
}
