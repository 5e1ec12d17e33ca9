import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { State } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { GorvelLocationService } from '../../core/api/gorvel-location.service';
import { GorvelCoreModule } from '../../core/core.module';
import { changeSettings } from '../settings/environment';
import { requestEarly } from './ahead';
import { OUTER_INTERCEPTORS } from './interceptors';

const API = 'https://platform.example/api';
const settings = { apiBaseUrl: API, supportsAPIv5: true };

/** Starts the early requests, then the app. The keys of `answers` are the ends of the requested paths. */
async function begin(answers: Record<string, object>) {
  changeSettings(settings);
  const answer = (address: string) => answers[new URL(address).pathname.split('/').at(-1) ?? ''];
  let headersAhead: object | undefined;
  vi.stubGlobal('fetch', async (address: string, { headers }: { headers: object }) => {
    headersAhead = headers;
    return { ok: !!answer(address), json: async () => answer(address) };
  });
  const early = await requestEarly('/location/main-street/menu/burgers', settings);
  const { providers = [] } = GorvelCoreModule.forRoot({ environment: settings, httpInterceptors: OUTER_INTERCEPTORS });
  const state = { provide: State, useValue: { value: { appState: {} } } };
  TestBed.configureTestingModule({
    providers: [providers, provideHttpClientTesting(), provideTranslateService(), state],
  });
  const restaurant = TestBed.inject(GorvelLocationService).location('main-street');
  const requests = TestBed.inject(HttpTestingController);
  const sent = () => requests.match(() => true).map(({ request }) => request);
  return { restaurant, early, sent, headersAhead };
}

afterEach(() => vi.unstubAllGlobals());

test('the app uses the restaurant and the menu that were requested before its start', async () => {
  const category = { id: 1, name: 'Burgers', slug: 'burgers', products: [] };
  const menu = { categories: [category] };
  const { restaurant, early, sent } = await begin({ 'main-street': { id: 101 }, menu });
  expect(early).toEqual({ restaurant: { id: 101 }, menu, category });
  expect(await restaurant).toMatchObject({ id: 101, menu: { categories: [{ name: 'Burgers' }] } });
  expect(sent()).toEqual([]);
});

test.each([
  ['was refused', () => ({})],
  ['broke off halfway', () => ({ 'main-street': Promise.reject(new TypeError('Failed to fetch')) })],
])('an early request that %s is sent again, with the same headers', async (_, answers) => {
  const { sent, headersAhead } = await begin(answers());
  const [{ url, headers }] = await vi.waitUntil(() => {
    const requests = sent();
    return requests.length && requests;
  });
  expect(url).toBe(`${API}/stores/byslug/main-street`);
  expect(Object.fromEntries(headers.keys().map((name) => [name, headers.get(name)]))).toEqual(headersAhead);
});
