import { TestBed } from '@angular/core/testing';
import { MINUTE } from '../util/within';
import { LastingCode } from './lasting-code.service';

const HOUR_OFFLINE = Array(60).fill(0);

/** Loads code whose requests fail with these HTTP statuses, one after the other. */
async function load(statuses: number[]) {
  vi.useFakeTimers();
  const attempt = vi.fn(async () => 'code');
  for (const status of statuses) attempt.mockRejectedValueOnce({ name: 'MissingFile', status });
  const result = TestBed.inject(LastingCode)
    .fetch(attempt)
    .catch((failure) => failure.status);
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
