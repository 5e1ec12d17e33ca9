import { isOwnReturn, setSignInMarker, takeSignInMarker } from './sign-in-marker';

const PAGE = 'https://id.example/authorize';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('a return from an outside service counts once, and only soon after somebody here has gone there', () => {
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker(PAGE);
  expect(takeSignInMarker()).toBe(true);
  expect(takeSignInMarker()).toBe(false);
  setSignInMarker(PAGE);
  vi.advanceTimersByTime(600_000);
  expect(takeSignInMarker()).toBe(false);
});

test.each([
  { page: `${PAGE}?state=a%20b`, given: { state: 'a b' }, isOwn: true },
  { page: `${PAGE}?state=a%20b`, given: { state: 'c' }, isOwn: false },
  { page: `${PAGE}?state=a%20b`, given: {}, isOwn: false },
  { page: PAGE, given: {}, isOwn: true },
])('who has gone to $page comes back with $given: $isOwn', ({ page, given, isOwn }) => {
  expect(isOwnReturn(given)).toBe(false);
  setSignInMarker(page);
  expect(isOwnReturn(given)).toBe(isOwn);
});
