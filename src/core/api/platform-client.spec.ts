import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { PATIENCE } from './native-http.interceptor';
import { PlatformClient, PlatformMethod, PlatformRequest } from './platform-client.service';

const url = 'https://api.example/api/points';

function start() {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const platform = TestBed.inject(PlatformClient);
  const server = TestBed.inject(HttpTestingController);
  return {
    server,
    ask: (method: PlatformMethod, request?: PlatformRequest) => void platform.send(method, url, request),
  };
}

test.each<[string, PlatformMethod, PlatformRequest, number]>([
  ['a read', 'get', {}, 1],
  ['a read of what changes without a mark', 'get', { joins: false }, 2],
  ['a read that wants stored answers forgotten', 'get', { cache: { clear: 'all' } }, 2],
  ['a change', 'post', {}, 2],
  ['a change that may join', 'post', { joins: true }, 1],
  ['a deletion', 'delete', {}, 2],
])('%s, made twice at once, is sent as often as it must', (_, method, request, calls) => {
  const { server, ask } = start();
  ask(method, request);
  ask(method, request);
  expect(server.match(url)).toHaveLength(calls);
});

test('after a change under its key a read joins none from before', () => {
  const { server, ask } = start();
  const read = () => ask('get', { cache: { key: 'punchh-balances' } });
  read();
  ask('post', { cache: { clear: ['punchh-balances'] } });
  read();
  expect(server.match(({ method }) => method === 'GET')).toHaveLength(2);
});

test('a request has the patience that it names', () => {
  const { server, ask } = start();
  ask('post', { patience: 60_000 });
  expect(server.expectOne(url).request.context.get(PATIENCE)).toBe(60_000);
});
