/*
 * Tests that loading code for later pages is scheduled once after a navigation has settled, and
 * not at all offline.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { facadeWith } from '../core/facade/facade-fixture';
import { FirstPage } from '../core/util/first-page.service';
import { NextPages } from './next-pages.service';

test.each([
  { connection: 'a connection', onLine: true, fetches: 1 },
  { connection: 'no connection', onLine: false, fetches: 0 },
])('with $connection, a settled page schedules the next pages $fetches times', async ({ onLine, fetches }) => {
  vi.useFakeTimers();
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(onLine);
  // Records the scheduling without running it, so no page code is imported.
  const whenIdle = vi.fn();
  vi.stubGlobal('requestIdleCallback', whenIdle);
  TestBed.configureTestingModule({ providers: [{ provide: FirstPage, useValue: { isThere: Promise.resolve() } }] });
  facadeWith();
  TestBed.inject(NextPages).start();
  await TestBed.inject(Router).navigateByUrl('/');
  // The service waits 1500 ms, so 1000 ms is too early and 2000 ms late enough.
  await vi.advanceTimersByTimeAsync(1000);
  expect(whenIdle).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(whenIdle).toHaveBeenCalledTimes(fetches);
});
