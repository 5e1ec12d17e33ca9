const LOOK_EVERY = 200;
const GIVE_UP_AFTER = 10_000;

/**
 * Adds an outside script to the page, once, and waits for the global object that it defines. Fails when that never comes; the
 * next call then tries anew.
 */
export async function loadOutsideLibrary<T>(document: Document, id: string, address: string, globalName: string) {
  const library = () => (document.defaultView as Record<string, unknown> | null)?.[globalName] as T | undefined;
  if (!document.getElementById(id)) {
    const script = Object.assign(document.createElement('script'), { id, src: address, async: true });
    script.onerror = () => script.remove(); // blocked or gone: nobody has to wait for it
    document.head.append(script);
  }
  for (let waited = 0; !library(); waited += LOOK_EVERY) {
    if (waited >= GIVE_UP_AFTER || !document.getElementById(id)) {
      document.getElementById(id)?.remove();
      throw new Error(`The script "${id}" did not load.`);
    }
    await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY));
  }
  return library()!;
}
