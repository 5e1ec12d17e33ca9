/*
 * Checks how the browser variant of `InAppBrowser` follows a window that it can only watch by
 * polling. Fake timers drive the polls, and a stub stands in for the window.
 */
import { TestBed } from '@angular/core/testing';
import { InAppBrowser } from './in-app-browser.adapter';

test('a browser opens a window, and emits its readable URLs and its end', async () => {
  vi.useFakeTimers();
  const opened = { closed: false, location: { href: 'about:blank' }, close: vi.fn() };
  vi.spyOn(window, 'open').mockReturnValue(opened as unknown as Window);
  const { loadStart, exit } = TestBed.inject(InAppBrowser).open('https://platform.example/');
  const seen: string[] = [];
  loadStart.subscribe((address) => seen.push(address));
  exit.subscribe(() => seen.push('gone'));

  // Covers two polls of 250 ms. Both read `about:blank`, but an unchanged URL is emitted once.
  await vi.advanceTimersByTimeAsync(500);
  vi.spyOn(opened, 'location', 'get').mockImplementation(() => {
    throw new DOMException('Another host');
  });
  await vi.advanceTimersByTimeAsync(250);
  opened.closed = true;
  // The first poll after closing stops the timer, so a full second still gives a single `gone`.
  await vi.advanceTimersByTimeAsync(1000);
  expect(seen).toEqual(['about:blank', 'gone']);
});

test('a blocked window emits its end', async () => {
  vi.useFakeTimers();
  vi.spyOn(window, 'open').mockReturnValue(null);
  const gone = vi.fn();
  TestBed.inject(InAppBrowser).open('https://platform.example/').exit.subscribe(gone);
  await vi.advanceTimersByTimeAsync(250);
  expect(gone).toHaveBeenCalledOnce();
});
