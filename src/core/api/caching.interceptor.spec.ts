/*
 * Sends HttpClient requests through the caching interceptor to a fake platform and checks which of
 * them get there. The helper `send` responds only to requests that got past the cache, reports
 * this as `sent`, and reads the model under the key in the response. The clock is fake, so a
 * stored response expires only when a test advances the time. The last two tests clear the cache
 * while a request or its model is still unfinished.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { Basket } from '../models/basket.model';
import { Restaurant } from '../models/restaurant.model';
import { CachingInterceptor } from './caching.interceptor';
import { GorvelLocationService } from './gorvel-location.service';
import { httpThrough } from './http-fixture';
import { ResponseCache } from './response-cache.service';

const BASKET = { 'ui-cache-ttl': '600', 'ui-cache-key': 'basket', 'ui-transformer': 'basket' };
const store = new Restaurant({ id: 101, name: 'Maple Street' });
const location = vi.fn<(id: number) => Promise<Restaurant>>();
let server: HttpTestingController;

beforeEach(() => {
  // The cache computes and compares expiry with Date.now(), which now stands still between steps,
  // so a test can hit the exact millisecond of expiry.
  vi.useFakeTimers();
  location.mockReset().mockResolvedValue(store);
  server = httpThrough(CachingInterceptor, { provide: GorvelLocationService, useValue: { location } });
});

/** Sends a request and responds if it reaches the platform. Returns whether it did, and what the caller gets. */
async function send(method: string, url: string, headers: Record<string, string>, body: object = {}) {
  // firstValueFrom subscribes at once, so a request that the cache can't answer is already waiting
  // when the next line looks for it. Unlike expectOne, match accepts that none arrived; the loop
  // then does nothing and the caller gets the stored response.
  const answer = firstValueFrom(TestBed.inject(HttpClient).request(method, url, { headers, observe: 'response' }));
  const calls: TestRequest[] = server.match(url);
  for (const call of calls) call.flush(body, { headers: { 'x-server': 'yes' } });
  const response = await answer;
  const key = response.headers.get('ui-cache-key');
  return { sent: calls.length > 0, call: calls[0], response, model: TestBed.inject(ResponseCache).get(key) };
}

test('reuses a response until it expires, and builds its model once', async () => {
  const first = await send('GET', '/baskets/1', BASKET, { id: 1, vendorid: 101 });
  expect(first.model).toBeInstanceOf(Basket);
  // The platform sees none of the "ui-" headers. The caller gets neither the platform's x-server
  // header nor the lifetime, only the key and the builder.
  expect(first.call?.request.headers.keys()).toEqual([]);
  expect(first.response.headers.keys()).toEqual(['ui-cache-key', 'ui-transformer']);

  const second = await send('GET', '/baskets/1', BASKET);
  expect(second).toMatchObject({ sent: false, model: first.model });
  // Without a builder the lookup address is "/baskets/1 " instead of "/baskets/1 basket", so
  // nothing is found. Storing this response also deletes the earlier one, because both have the
  // key "basket".
  expect((await send('GET', '/baskets/1', { 'ui-cache-key': 'basket' })).sent).toBe(true);

  // This read therefore reaches the platform again and starts a new lifetime of 600 seconds. After
  // exactly 600,000 ms the response counts as expired, because its expiry must be later than the
  // current time.
  await send('GET', '/baskets/1', BASKET, { id: 1, vendorid: 101 });
  vi.advanceTimersByTime(600_000);
  expect((await send('GET', '/baskets/1', BASKET)).sent).toBe(true);
});

test('always sends a change', async () => {
  for (const token of ['a', 'b']) {
    const { sent, response } = await send('PUT', '/baskets/1/referral', { 'ui-cache-ttl': '600' }, { token });
    expect(sent).toBe(true);
    expect(response.body).toEqual({ token });
  }
});

// The first row names the request's own key, the second a list whose spaces are trimmed. "1" means
// all responses. "0" is a number too, so it isn't taken for a key and deletes nothing.
test.each([
  [{ 'ui-cache-key': 'faves', 'ui-update-cache': '1' }, ['/faves']],
  [{ 'ui-cache-clear': 'recent, cards' }, ['/recent', '/cards']],
  [{ 'ui-cache-clear': '1' }, ['/faves', '/recent', '/cards']],
  [{ 'ui-cache-clear': '0' }, []],
])('a change with %o makes these reads reach the platform again: %s', async (headers, asked) => {
  const read = (key: string) => send('GET', `/${key}`, { 'ui-cache-ttl': '300', 'ui-cache-key': key });
  const keys = ['faves', 'recent', 'cards'];
  for (const key of keys) await read(key);
  await send('POST', '/change', headers as Record<string, string>);
  const sent = [];
  for (const key of keys) if ((await read(key)).sent) sent.push(`/${key}`);
  expect(sent).toEqual(asked);
});

test('reuses a changed basket for the next read, but never the response to another read', async () => {
  await send('GET', '/baskets/1', BASKET, { id: 1, vendorid: 101, tip: 0 });
  // The change has another address, but the same key and builder as the stored read. Its response
  // therefore takes the place of the one under "/baskets/1 basket".
  await send('PUT', '/baskets/1/tip', BASKET, { id: 1, vendorid: 101, tip: 2 });
  expect(await send('GET', '/baskets/1', BASKET)).toMatchObject({ sent: false, model: { tip: 2 } });

  const rewards = { 'ui-cache-ttl': '600', 'ui-cache-key': 'rewards' };
  await send('GET', '/rewards?vendorid=1', rewards, { rewards: [1] });
  await send('GET', '/rewards?vendorid=2', rewards, { rewards: [2] });
  // Both reads store their model under "rewards", so the second deletes the first response. If it
  // replaced that response as a change does, this read would get the rewards of vendor 2.
  expect((await send('GET', '/rewards?vendorid=1', rewards, { rewards: [1] })).response.body).toEqual({ rewards: [1] });
});

test("a change succeeds even if its restaurant can't be loaded, and the next read tries again", async () => {
  location.mockRejectedValue(new Error('No network'));
  const headers = { ...BASKET, 'ui-response-transformer': 'addToBasket' };
  const basket = { id: 1, vendorid: 101, products: [{ id: 7 }] };
  const added = await send('POST', '/baskets/1/products', headers, { basket, errors: [{ message: 'Sold out' }] });
  expect(added.model).toMatchObject({ id: 1, products: [{ id: 7 }], errors: [{ message: 'Sold out' }] });

  // The change found no stored read to replace, so this read is sent. Its basket lacks the
  // restaurant, so it is stored as already expired and the last read is sent too.
  const unfinished = await send('GET', '/baskets/1', BASKET, basket);
  expect(unfinished.model).not.toHaveProperty('restaurant.name');
  location.mockResolvedValue(store);
  expect(await send('GET', '/baskets/1', BASKET, basket)).toMatchObject({ sent: true, model: { restaurant: store } });
});

test("doesn't reuse a response that arrives after a sign-out", async () => {
  const headers = { 'ui-cache-ttl': '600', 'ui-cache-key': 'faves' };
  // The session check is taken when the request is sent, so it must be subscribed before the cache
  // is cleared.
  const late = firstValueFrom(TestBed.inject(HttpClient).get('/faves', { headers }));
  TestBed.inject(ResponseCache).clear();
  server.expectOne('/faves').flush(['hers']);
  await late;
  expect((await send('GET', '/faves', headers)).sent).toBe(true);
});

test('a model that is unfinished at sign-out is only for its caller', async () => {
  let find: (place: Restaurant) => void = () => undefined;
  location.mockReturnValueOnce(new Promise((resolve) => (find = resolve)));
  // The response arrives within this call, before the clearing below. Only the model is still
  // waiting, for the restaurant that `find` delivers later.
  const late = send('GET', '/baskets/1', BASKET, { id: 'hers', vendorid: 101 });
  TestBed.inject(ResponseCache).clear();
  await send('GET', '/baskets/1', BASKET, { id: 'his', vendorid: 101 });
  find(store);
  // The late model is finished last, yet it doesn't overwrite the one under "basket", because its
  // response carries a new key.
  expect((await late).model).toMatchObject({ id: 'hers' });
  expect(await send('GET', '/baskets/1', BASKET)).toMatchObject({ sent: false, model: { id: 'his' } });
});
