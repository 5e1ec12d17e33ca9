import { acceptReturn, setSignInMarker, takeSignInMarker } from './sign-in-marker';

const PAGE = 'https://id.example/authorize';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('a return from another service counts once, and only soon after the sign-in started here', () => {
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker(PAGE);
  expect(takeSignInMarker()).toBe(true);
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker(PAGE);
  vi.advanceTimersByTime(600_000);
  expect(takeSignInMarker()).toBe(false);
});

test.each([
  { page: `${PAGE}?state=a%20b`, given: 'a b', isOwn: true },
  { page: `${PAGE}?state=a%20b`, given: 'c', isOwn: false },
  { page: `${PAGE}?state=a%20b`, given: undefined, isOwn: false },
  { page: PAGE, given: undefined, isOwn: true },
])('after a start at $page, accepts $given: $isOwn', ({ page, given, isOwn }) => {
  expect(acceptReturn(given)).toBe(false);
  setSignInMarker(page);
  expect(acceptReturn(given)).toBe(isOwn);
});
