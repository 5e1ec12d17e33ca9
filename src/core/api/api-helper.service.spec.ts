/*
 * Checks how ApiHelper shares requests between callers, what each caller receives, and what is
 * logged after a failure. The tests count the requests that reach Angular's testing backend, where
 * a request stays open until the test answers it. A second call without a second open request
 * therefore means that the first one was shared.
 */
import { HttpErrorResponse, HttpHeaders, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { ApiHelper } from './api-helper.service';
import { GorvelRequestOptions } from './gorvel-request-options';
import { ResponseCache } from './response-cache.service';

const API = 'https://api.example/api';
const url = `${API}/olo/baskets/1`;
let api: ApiHelper;
let server: HttpTestingController;

beforeEach(() => {
  Object.assign(CoreEnvironment, { apiBaseUrl: API, loggerLevels: ['error'], supportsApiLogger: true });
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  api = TestBed.inject(ApiHelper);
  server = TestBed.inject(HttpTestingController);
});

/**
 * firstValueFrom() subscribes at once, so the request is sent even if the test ignores the
 * promise.
 */
const ask = (options: Partial<GorvelRequestOptions> = {}) =>
  firstValueFrom(api.gorvelRequest({ method: 'get', url, ...options }));

test('shares one request between identical reads, until three seconds after the response', async () => {
  vi.useFakeTimers();
  const both = [ask(), ask()];
  server.expectOne(url).flush({ id: 1 });
  expect(await Promise.all(both)).toEqual([{ id: 1 }, { id: 1 }]);

  // At 2900 ms the response is still shared. The next step reaches 3000 ms, where the same read
  // needs a new request.
  await vi.advanceTimersByTimeAsync(2900);
  expect(await ask()).toEqual({ id: 1 });
  server.expectNone(url);

  await vi.advanceTimersByTimeAsync(100);
  void ask();
  server.expectOne(url);
});

// The number is the count of requests for two equal calls: reads are shared by default, changes
// only with `share`, and the header turns sharing off for a read.
test.each<[string, Partial<GorvelRequestOptions>, number]>([
  ['a change', { method: 'post' }, 2],
  ['a change with `share`', { method: 'post', share: true }, 1],
  ['a read that skips the cache', { headers: new HttpHeaders({ 'ui-update-cache': '0' }) }, 2],
])('sends two identical requests only if necessary: %s', (_, options, calls) => {
  void ask(options);
  void ask(options);
  expect(server.match(url)).toHaveLength(calls);
});

test('cancels a shared request after its last caller unsubscribes, and sends it again after a failure', async () => {
  // Both calls subscribe to one request, and expectOne() would fail if there were two.
  const [one, two] = [1, 2].map(() => api.gorvelRequest({ method: 'get', url }).subscribe());
  const call = server.expectOne(url);
  one.unsubscribe();
  expect(call.cancelled).toBe(false);
  two.unsubscribe();
  expect(call.cancelled).toBe(true);

  vi.spyOn(console, 'error').mockReturnValue();
  const failed = ask();
  server.expectOne(url).flush({}, { status: 503, statusText: 'Busy' });
  await expect(failed).rejects.toMatchObject({ status: 503 });
  // Sent right after the failure, well within the three seconds for which a success is shared, so
  // this shows that a failure isn't kept.
  const again = ask();
  server.expectOne(url).flush({ id: 1 });
  expect(await again).toEqual({ id: 1 });
});

test('sends one more request after a failure of a shared one, but only with `share: "pending"`', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const fail = () => server.expectOne(url).flush({}, { status: 503, statusText: 'Busy' });
  // Without `share`, one failure rejects both callers. With "pending", the second caller sends its
  // own request after the first failure, so a second failure is needed before both are rejected.
  for (const share of [undefined, 'pending'] as const) {
    const both = Promise.allSettled([ask({ share }), ask({ share })]);
    fail();
    if (share) fail();
    expect((await both).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    server.expectNone(url);
  }

  // The failed request isn't shared any more.
  const alone = Promise.allSettled([ask({ share: 'pending' })]);
  // A single caller has shared nobody else's request, so its failure is final and no further
  // request follows.
  fail();
  await alone;
  server.expectNone(url);

  // The second caller waits half a minute at most, like for a single request.
  void ask({ share: 'pending' }).catch(() => undefined);
  // The second caller joins at 1 s. The shared request fails at 30 s, which starts the extra
  // request, and at 31 s the second caller has waited 30 s in total. The extra request doesn't
  // begin a new half minute.
  await vi.advanceTimersByTimeAsync(1000);
  const late = vi.fn();
  ask({ share: 'pending' }).catch(late);
  await vi.advanceTimersByTimeAsync(29_000);
  fail();
  await vi.advanceTimersByTimeAsync(1000);
  expect(late).toHaveBeenCalledOnce();
});

test('gives each caller of a shared response the body, the latest model or the response, as requested', async () => {
  const cache = TestBed.inject(ResponseCache);
  cache.set('basket', 'old');
  // Both calls share one request but want different results: the first gets the body, the second
  // the model stored under the key in the `ui-cache-key` header.
  const [body, model] = [ask(), ask({ observe: 'response' })];
  server.expectOne(url).flush({ id: 1 }, { headers: { 'ui-cache-key': 'basket' } });
  expect(await body).toEqual({ id: 1 });
  expect(await model).toBe('old');
  // The model is looked up for each caller, not kept with the shared response. So a change of the
  // cache shows up without a new request, and `disableResponseMapping` returns the response
  // itself.
  cache.set('basket', 'new');
  expect(await ask({ observe: 'response' })).toBe('new');
  expect(await ask({ observe: 'response', disableResponseMapping: true })).toMatchObject({ status: 200 });
});

test('logs an error of the platform once, without personal data from the URL', async () => {
  const printed = vi.spyOn(console, 'error').mockReturnValue();
  const address = `${API}/olo/users/s3cret/faves?email=ann@example.org`;
  const failed = ask({ url: address });
  server.expectOne(address).flush({ num: 860 }, { status: 500, statusText: 'Fault' });
  const failure = await failed.catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(HttpErrorResponse);

  // The log address lies beside "/api", not below it. In the message, the part of the path after
  // "users" is masked.
  const log = server.expectOne('https://api.example/webhook/log');
  expect(log.request.body.message).toContain('get to /api/olo/users/***/faves');
  // The log request fails too, and verify() then proves that this failure didn't cause another log
  // request.
  log.flush({}, { status: 500, statusText: 'Fault' });
  server.verify();

  // Console output and log request are searched together, so the user's id and the e-mail address
  // may appear in neither.
  const told = JSON.stringify([printed.mock.calls, log.request.body]);
  expect(told).toContain('"code":860');
  expect(told).not.toMatch(/s3cret|ann@example/);
});

test('keeps no responses after a sign-out', () => {
  void ask();
  server.expectOne(url).flush({ id: 1 });
  TestBed.inject(ResponseCache).set('gorvel-user', 'Ann');
  // Less than three seconds have passed, so without this call the second read would get the shared
  // response and expectOne() would find no request.
  api.clearResponses();
  void ask();
  server.expectOne(url);
  expect(TestBed.inject(ResponseCache).get('gorvel-user')).toBeUndefined();
});
