import { HttpClient, HttpContext, HttpErrorResponse, HttpRequest } from '@angular/common/http';
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { NativeHttp } from '../native/native-http.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { orderingFailure } from '../util/ordering-failure';
import { httpThrough } from './http-fixture';
import { clearanceOf, storeClearance } from './native-clearance';
import { NativeHttpInterceptor, TIME_LIMIT } from './native-http.interceptor';

const API = 'https://platform.example/api';
const phone = { send: vi.fn(), setCookies: vi.fn(), setHeader: vi.fn(), useClientCertificate: vi.fn() };

beforeEach(() => {
  Object.assign(CoreEnvironment, { apiBaseUrl: API, isMobileApp: true, enableNativeHTTP: true });
  for (const operation of Object.values(phone)) operation.mockReset();
  httpThrough(NativeHttpInterceptor, { provide: NativeHttp, useValue: phone });
});

function ask(url = `${API}/stores`) {
  const options = { params: { gorvel: ['a', 'b'] }, headers: { clientid: 'mapleys' }, observe: 'response' as const };
  return firstValueFrom(TestBed.inject(HttpClient).get(url, options));
}

const isStores = ({ url }: HttpRequest<unknown>) => url === `${API}/stores`;

function answer(status: number, data: unknown) {
  phone.send.mockResolvedValue({ status, data, headers: { 'cf-mitigated': 'challenge' }, url: API });
}

test('returns the phone’s response in the format of a browser', async () => {
  answer(200, '{"id":1}');
  expect(await ask()).toMatchObject({ status: 200, body: { id: 1 }, url: API });
  const sent = {
    url: `${API}/stores`,
    method: 'get',
    params: { gorvel: 'a' },
    headers: { clientid: 'mapleys' },
    data: {},
  };
  expect(phone.send).toHaveBeenCalledExactlyOnceWith(sent);
  answer(200, 'OK');
  expect((await ask()).body).toBe('OK');

  answer(404, '{"num":202}');
  const failure = await ask().catch((error: unknown) => error as HttpErrorResponse);
  expect(failure).toBeInstanceOf(HttpErrorResponse);
  expect(failure).toMatchObject({ status: 404, error: { num: 202 } });
  expect(failure.headers.get('CF-Mitigated')).toBe('challenge');

  expect(phone.useClientCertificate).not.toHaveBeenCalled();
});

describe.each([
  ['on the phone', true],
  ['in a browser', false],
])('without a response %s', (_, isMobileApp) => {
  beforeEach(() => void (CoreEnvironment.isMobileApp = isMobileApp));
  const words = 'Check your connection, then try again.';

  test('a request fails as after a lost connection', async () => {
    phone.send.mockRejectedValue(new TypeError('Failed to fetch'));
    const failure = ask().catch((error: unknown) => error);
    if (!isMobileApp) TestBed.inject(HttpTestingController).expectOne(isStores).error(new ProgressEvent('error'));
    expect(await failure).toMatchObject({ status: 0 });
    expect(orderingFailure(await failure).message).toBe(words);
  });

  test.each([
    ['a read after half a minute', 'GET', 30, undefined],
    ['a change sooner, so that there is time to check its result', 'PUT', 20, undefined],
    ['an order after its own time limit', 'POST', 60, new HttpContext().set(TIME_LIMIT, 60_000)],
  ])('%s', async (__, method, seconds, context) => {
    vi.useFakeTimers();
    phone.send.mockReturnValue(new Promise(() => undefined));
    const failed = vi.fn();
    TestBed.inject(HttpClient).request(method, `${API}/stores`, { context }).subscribe({ error: failed });
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(failed).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 0 }));
    if (!isMobileApp) expect(TestBed.inject(HttpTestingController).expectOne(isStores).cancelled).toBe(true);
  });
});

test('sends the clearance of a passed challenge only to the platform', async () => {
  answer(200, '');
  const extras = encodeURIComponent('{"x-clear":"ok","clientid":"phone"}');
  storeClearance(clearanceOf(new URL(`${API}/hello#user-agent=Demo&extra-headers=${extras}&cf=1&px=2`)));
  await ask('https://elsewhere.example/');
  expect(phone.send.mock.lastCall?.[0].headers).toEqual({ clientid: 'mapleys' });
  expect(phone.setCookies).not.toHaveBeenCalled();

  await ask();
  expect(phone.send.mock.lastCall?.[0].headers).toEqual({ clientid: 'phone', 'x-clear': 'ok' });
  expect(phone.setCookies).toHaveBeenCalledWith('https://platform.example/', 'cf=1; px=2; ');
  expect(phone.setHeader).toHaveBeenCalledWith('platform.example', 'User-Agent', 'Demo');
});

test('uses the certificate from the settings, and tries again after a failure', async () => {
  answer(200, '');
  const file = new ArrayBuffer(2);
  vi.stubGlobal('fetch', async () => ({ ok: true, arrayBuffer: async () => file }));
  CoreEnvironment.cfpd = btoa('terces');
  phone.useClientCertificate.mockRejectedValueOnce(new Error('Locked'));
  for (let requests = 0; requests < 3; requests++) await ask();
  expect(phone.useClientCertificate.mock.calls).toEqual([
    [file, 'secret'],
    [file, 'secret'],
  ]);
});

test('loads the app’s own files through the web view', () => {
  void ask('assets/i18n/en.json');
  TestBed.inject(HttpTestingController).expectOne((request) => request.url === 'assets/i18n/en.json');
  expect(phone.send).not.toHaveBeenCalled();
});
