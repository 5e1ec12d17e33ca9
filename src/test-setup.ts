import { afterEach, vi } from 'vitest';

// Test files share one worker: its clock and its storage.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
  sessionStorage.clear();
});
