/**
 * Who forbids cookies forbids the storages of the browser too, and then even a look at them fails. For this visit a memory
 * takes their place. Called once, before the application starts.
 */
export function replaceForbiddenStorages(): void {
  for (const name of ['localStorage', 'sessionStorage'] as const) {
    if (!isThere(name)) Object.defineProperty(window, name, { value: memoryStorage(), configurable: true });
  }
}

/** Keeps a text if there is room: a full storage must not stop what goes on. */
export function keepText(storage: Storage, key: string, text: string): void {
  try {
    if (storage.getItem(key) !== text) storage.setItem(key, text);
  } catch {
    // Then the next run does without it.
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
