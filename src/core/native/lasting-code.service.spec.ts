/*
 * Checks when `LastingCode` repeats a load, when it gives up and how many requests that costs.
 * `load` plays a list of failures against fake timers, and the last test replaces `fetch` to
 * simulate a kiosk whose connection returns.
 */
import { TestBed } from '@angular/core/testing';
import { CoreEnvironment } from '../settings/core-environment';
import { MINUTE, SECOND } from '../util/within';
import { LastingCode } from './lasting-code.service';

const HOUR_OFFLINE = Array(60).fill(0);

/** Loads code whose requests fail with these HTTP statuses, one after the other. */
async function load(statuses: number[]) {
  vi.useFakeTimers();
  const attempt = vi.fn(async () => 'code');
  for (const status of statuses) attempt.mockRejectedValueOnce({ name: 'MissingFile', status });
  // Turns a rejection into its status, so that the table can compare success and failure alike.
  const result = TestBed.inject(LastingCode)
    .fetch(attempt)
    .catch((failure) => failure.status);
  // With pauses of 3, 10, 30 and then 60 s, attempts start after 0, 3, 13, 43, 103 and 163 s: six
  // in three minutes.
  await vi.advanceTimersByTimeAsync(3 * MINUTE);
  const attempts = attempt.mock.calls.length;
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  return { result: await result, attempts };
}

test.each([
  ['arrives after a few seconds without a connection', [0, 503], 'code', 3],
  ['arrives after an hour without a connection, with few requests', HOUR_OFFLINE, 'code', 6],
  ['arrives if the connection returned just after the failure', [200], 'code', 2],
  ['is given up after a new release, which has other files', [0, 404, 404, 404], 404, 3],
])('code that the app needs as long as it runs %s', async (_, statuses, result, attempts) => {
  expect(await load(statuses)).toEqual({ result, attempts });
});

test('at a kiosk, all code arrives a few seconds after the connection, which is checked with few requests', async () => {
  vi.useFakeTimers();
  CoreEnvironment.isKiosk = true;
  let isConnected = false;
  const request = async () => {
    if (!isConnected) throw { name: 'MissingFile', file: './keyboard.js', status: 0 };
    return new Response();
  };
  const requests = vi.spyOn(window, 'fetch').mockImplementation(request);
  const arrived = vi.fn();
  for (let part = 0; part < 3; part++) void TestBed.inject(LastingCode).fetch(request).then(arrived);
  await vi.advanceTimersByTimeAsync(5 * MINUTE);
  // One check every 5 s makes 60 in five minutes. Three loads that didn't share their checks could
  // reach 180.
  expect(requests.mock.calls.length).toBeLessThanOrEqual(60);
  isConnected = true;
  // The next regular retry would come at 343 s, so arrival by 306 s must come from the check of
  // the host.
  await vi.advanceTimersByTimeAsync(6 * SECOND);
  expect(arrived).toHaveBeenCalledTimes(3);
});
