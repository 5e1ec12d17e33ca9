/** Returns `undefined` if the text isn't a complete URL. `URL.parse()` does the same, but is missing in old browsers. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
