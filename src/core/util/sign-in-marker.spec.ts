import { setSignInMarker, takeSignInMarker } from './sign-in-marker';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('a return from an outside service counts once, and only soon after somebody here has gone there', () => {
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker();
  expect(takeSignInMarker()).toBe(true);
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker();
  vi.advanceTimersByTime(600_000);
  expect(takeSignInMarker()).toBe(false);
});
