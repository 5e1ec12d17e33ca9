/*
 * Checks how far the app's time is off after one response has passed through
 * `PlatformTimeInterceptor`. Each case sets the device's clock, sends a request, lets time pass
 * and then answers with or without a `Date` header.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { platformNow } from '../util/platform-time';
import { HOUR, MINUTE, SECOND } from '../util/within';
import { httpThrough } from './http-fixture';
import { PlatformTimeInterceptor } from './platform-time.interceptor';

const NOON = Date.parse('2026-12-21T17:00:00Z');
const at = (time: number) => ({ headers: { Date: new Date(time).toUTCString() } });

/** Sends a request whose response arrives after `wait`, and returns by how many minutes the app's time is wrong. */
function errorAfter(url: string, response: { headers?: Record<string, string>; status?: number }, wait = 0): number {
  const server = httpThrough(PlatformTimeInterceptor);
  TestBed.inject(HttpClient)
    .get(url)
    .subscribe({ error: () => undefined });
  // Moves only the clock, between sending and answering, so the interceptor has already noted the
  // time of sending.
  vi.setSystemTime(Date.now() + wait);
  server.expectOne(url).flush({}, { statusText: '', ...response });
  // The true time is now `NOON + wait`. Rounding to minutes hides the one second that the case
  // with `NOON + SECOND` adds.
  return Math.round((platformNow() - NOON - wait) / MINUTE);
}

// The last number is the expected error in minutes: without a `Date` header nothing is corrected,
// so two hours ahead remain 120.
test.each<[string, number, Parameters<typeof errorAfter>, number]>([
  ['a basket, on a device that is ahead', 2 * HOUR, ['/olo/baskets/b1', at(NOON)], 0],
  ['a refusal, on a device that is behind', -2 * HOUR, ['/olo/baskets/b1', { ...at(NOON), status: 400 }], 0],
  ['orders that arrive after hours of sleep', 0, ['/olo/users/recentorders', at(NOON + SECOND), 3 * HOUR], 0],
  ['a menu from the cache', 0, ['/olo/restaurants/101/menu', at(NOON - 24 * HOUR)], 0],
  ['a basket of another origin, which hides the time', 2 * HOUR, ['/olo/baskets/b1', {}], 120],
])('the platform’s time after %s', (_, clock, response, error) => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOON + clock });
  expect(errorAfter(...response)).toBe(error);
});
