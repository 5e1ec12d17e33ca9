/**
 * Replaces the browser's storage by memory if the guest has forbidden cookies, because any access would throw. Call it
 * once, before the app starts.
 */
export function replaceForbiddenStorages(): void {
  for (const name of ['localStorage', 'sessionStorage'] as const) {
    if (!isThere(name)) Object.defineProperty(window, name, { value: memoryStorage(), configurable: true });
  }
}

/** Stores a text. Doesn't throw if storage is full. */
export function storeText(storage: Storage, key: string, text: string): void {
  try {
    if (storage.getItem(key) !== text) storage.setItem(key, text);
  } catch {
    // The old text stays, if there is one.
  }
}

function isThere(name: 'localStorage' | 'sessionStorage'): boolean {
  try {
    return !!window[name];
  } catch {
    return false;
  }
}

function memoryStorage(): Storage {
  const texts = new Map<string, string>();
  return {
    get length() {
      return texts.size;
    },
    key: (index) => [...texts.keys()][index] ?? null,
    getItem: (key) => texts.get(key) ?? null,
    setItem: (key, text) => void texts.set(key, String(text)),
    removeItem: (key) => void texts.delete(key),
    clear: () => texts.clear(),
  };
}
