/*
 * Checks when `PlatformClient` sends a request of its own and when it shares an earlier one. Most
 * tests leave requests unanswered and count what reached the fake server, while the clock is faked
 * where the time since a change or a response matters. The last test covers the time limit.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Menu } from '../models/menu.model';
import { CachingInterceptor } from './caching.interceptor';
import { httpThrough } from './http-fixture';
import { TIME_LIMIT } from './native-http.interceptor';
import { PlatformClient, PlatformMethod, PlatformRequest } from './platform-client.service';

const url = 'https://api.example/api/points';

function start() {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const platform = TestBed.inject(PlatformClient);
  const server = TestBed.inject(HttpTestingController);
  return {
    server,
    // `void` drops the promise, because many of these requests never get a response and awaiting
    // them would block the test.
    ask: (method: PlatformMethod, request?: PlatformRequest) => void platform.send(method, url, request),
  };
}

// The last column is the number of requests that reach the server for two identical calls. Both
// calls are made before any response, which is why "pending" still gives 1.
test.each<[string, PlatformMethod, PlatformRequest, number]>([
  ['a read', 'get', {}, 1],
  ['a read with `joins: false`', 'get', { joins: false }, 2],
  ['a read with `joins: "pending"`', 'get', { joins: 'pending' }, 1],
  ['a read that clears the cache', 'get', { cache: { clear: 'all' } }, 2],
  ['a change', 'post', {}, 2],
  ['a change with `joins`', 'post', { joins: true }, 1],
  ['a deletion', 'delete', {}, 2],
])('sends two identical requests only if necessary: %s', (_, method, request, calls) => {
  const { server, ask } = start();
  ask(method, request);
  ask(method, request);
  expect(server.match(url)).toHaveLength(calls);
});

// Without the change in between, the second read would join the pending first one and the count
// would be 1.
test('a read after a change shares no earlier request with the same key', () => {
  const { server, ask } = start();
  const read = () => ask('get', { cache: { key: 'punchh-balances' } });
  read();
  ask('post', { cache: { clear: ['punchh-balances'] } });
  read();
  expect(server.match(({ method }) => method === 'GET')).toHaveLength(2);
});

// The read starts 5 seconds after the change was sent, too late for that time to matter. Only the
// time stored again on the POST's response keeps the second read from joining the first.
test('a slow change outdates what was read before its response', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { server, ask } = start();
  const read = () => ask('get', { cache: { key: 'punchh-balances' } });
  ask('post', { cache: { clear: ['punchh-balances'] } });
  vi.setSystemTime(Date.now() + 5000);
  read();
  server.expectOne(({ method }) => method === 'POST').flush({});
  read();
  expect(server.match(({ method }) => method === 'GET')).toHaveLength(2);
});

test('a read that shares an earlier response gets its model, although an order has cleared the cache', async () => {
  vi.useFakeTimers();
  const server = httpThrough(CachingInterceptor);
  const platform = TestBed.inject(PlatformClient);
  const readMenu = () => platform.send('get', url, { cache: { seconds: 300, builder: 'menu', key: '101_menu' } });
  const first = readMenu();
  server.expectOne(url).flush({ id: 101 });
  await first;
  // Long enough that the first response is no longer shared, but within the 300 seconds of the
  // cache. The next read is therefore answered without a server request, and the last read shares
  // that answer.
  await vi.advanceTimersByTimeAsync(66_000);
  await readMenu();
  const order = platform.send('post', '/submit', { cache: { clear: 'all' } });
  server.expectOne('/submit').flush({});
  await order;
  expect(await readMenu()).toBeInstanceOf(Menu);
});

test('uses the time limit of the request', () => {
  const { server, ask } = start();
  ask('post', { patience: 60_000 });
  expect(server.expectOne(url).request.context.get(TIME_LIMIT)).toBe(60_000);
});
