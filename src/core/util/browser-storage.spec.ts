import { storeText, replaceForbiddenStorages } from './browser-storage';

test('replaces only a storage that is forbidden', () => {
  const own = window.sessionStorage;
  const allowed = Object.getOwnPropertyDescriptor(window, 'localStorage')!;
  const get = () => {
    throw new DOMException('Denied', 'SecurityError');
  };
  Object.defineProperty(window, 'localStorage', { configurable: true, get });
  try {
    replaceForbiddenStorages();
    localStorage.setItem('bag', 'b1');
    expect([localStorage.getItem('bag'), localStorage.key(0), localStorage.length]).toEqual(['b1', 'bag', 1]);
    localStorage.removeItem('bag');
    expect(localStorage.getItem('bag')).toBeNull();
    expect(window.sessionStorage).toBe(own);
  } finally {
    Object.defineProperty(window, 'localStorage', allowed);
  }
});

test('a full storage throws no error', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  expect(() => storeText(localStorage, 'bag', 'b1')).not.toThrow();
});
