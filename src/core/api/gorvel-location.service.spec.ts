import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { CachingInterceptor } from './caching.interceptor';
import { GorvelLocationService } from './gorvel-location.service';
import { httpThrough } from './http-fixture';
import { FakeAnswer, FakePlatform } from './platform-fixture';

const production = {
  apiBaseUrl: FakePlatform.BASE,
  apiClientId: 'mapleys',
  supportsAPIv5: true,
  hiddenLocationExtRefs: ['999'],
  locationSearchRadius: 50,
  locationSearchLimit: 25,
  geocodeProvider: 'mapbox',
  geocodeFallback: 'mapbox',
};

function start(answers: Record<string, FakeAnswer>, changed: object = {}) {
  Object.assign(CoreEnvironment, production, changed);
  const platform = new FakePlatform(answers);
  TestBed.configureTestingModule({ providers: platform.providers });
  return { platform, locations: TestBed.inject(GorvelLocationService) };
}

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-21T12:00:00'), toFake: ['Date'] }));
const window7 = 'gorvel=calendars&gorvel_calendars_from=20261220&gorvel_calendars_to=20261228';

test('searches use the settings, or else defaults', async () => {
  const { platform, locations } = start({});
  await locations.search(1, 2);
  Object.assign(CoreEnvironment, { locationSearchRadius: 0, locationSearchLimit: 0, hiddenLocationExtRefs: [] });
  await locations.search(1, 2);
  expect(platform.lines).toEqual([
    `GET /stores/near?lat=1&long=2&radius=50&limit=25&${window7}&gorvel_exclude_extref=999`,
    `GET /stores/near?lat=1&long=2&radius=20&limit=6&${window7}&gorvel_exclude_extref=`,
  ]);
});

test.each<[string, string | number, Record<string, FakeAnswer>, object, string[], unknown]>([
  ['by id', 123, { 'GET /': { id: 123 } }, {}, ['/stores/by-id-ref-or-slug/123'], { id: 123 }],
  ['by id at some clients', 123, {}, { apiClientId: 'zuldas' }, ['/stores/123'], {}],
  ['by id on the older platform', '7', {}, { supportsAPIv5: false }, ['/restaurants/7'], {}],
  ['that doesn’t exist', 123, { 'GET /': 404 }, {}, ['/stores/by-id-ref-or-slug/123', '/stores/byslug/123'], undefined],
  ['by slug', 'main/street', { 'GET /': 404 }, {}, ['/stores/byslug/main%2Fstreet'], undefined],
])('looks for a restaurant %s', async (_name, id, answers, changed, paths, found) => {
  const { platform, locations } = start(answers, changed);
  expect(await locations.location(id)).toEqual(found);
  expect(platform.lines.map((line) => line.split(/[ ?]/)[1])).toEqual(paths);
});

test('finds a restaurant with a numeric slug if the platform returns an empty list for that id', async () => {
  Object.assign(CoreEnvironment, production);
  const server = httpThrough(CachingInterceptor);
  const found = TestBed.inject(GorvelLocationService).location(123, { withMenu: false });
  server.expectOne(({ url }) => url.endsWith('/by-id-ref-or-slug/123')).flush([]);
  const bySlug = await vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('/byslug/123')));
  bySlug.flush({ id: 9 });
  expect(await found).toMatchObject({ id: 9 });
});

test('loads the menu only on request, also for restaurants that were loaded without it', async () => {
  Object.assign(CoreEnvironment, production);
  const server = httpThrough(CachingInterceptor);
  const locations = TestBed.inject(GorvelLocationService);
  const menusRead = vi.fn();
  const read = async (withMenu: boolean) => {
    let place: Restaurant | undefined;
    void locations.location(101, { withMenu }).then((found) => (place = found));
    await vi.waitFor(() => {
      for (const call of server.match(() => true)) {
        const isMenu = call.request.url.endsWith('/menu');
        if (isMenu) menusRead();
        call.flush(isMenu ? { id: 1, categories: [] } : { id: 101 });
      }
      expect(place).toBeDefined();
    });
    return !!place?.menu;
  };
  expect(await read(false)).toBe(false);
  expect(menusRead).not.toHaveBeenCalled();
  expect(await Promise.all([read(false), read(true)])).toEqual([false, true]);
  expect(await read(false)).toBe(false);
  expect(menusRead).toHaveBeenCalledOnce();
});

test('only reports an unknown restaurant if the platform does', async () => {
  const { locations } = start({ 'GET /': 500 });
  await expect(locations.location('main-street')).rejects.toMatchObject({ status: 500 });
});

test.each([
  ['mapbox', 'GET /mapbox', { features: [{ geometry: { coordinates: [-84.19, 39.76] } }] }],
  ['google', 'GET /google', { results: [{ geometry: { location: { lat: 39.76, lng: -84.19 } } }] }],
  ['radar', 'GET https://radar.test', { addresses: [{ geometry: { coordinates: [-84.19, 39.76] } }] }],
])('finds the restaurants near an address that %s locates', async (geocodeProvider, asked, hits) => {
  const near = { 'GET /stores/near?lat=39.76&long=-84.19': [{ id: 101 }] };
  const radar = { radarBaseUrl: 'https://radar.test', radarKey: 'key' };
  const { platform, locations } = start({ [asked]: hits, ...near }, { geocodeProvider, ...radar });
  expect(await locations.addressSearch('12 Oak Ave')).toEqual([{ id: 101 }]);
  expect(platform.lines[0]).toContain(asked);
});

test('marks results of Radar, because they are parsed differently', async () => {
  const settings = { geocodeProvider: 'radar', radarBaseUrl: 'https://radar.test', radarKey: 'key' };
  const { locations } = start(
    { 'GET https://radar.test': { addresses: [{ formattedAddress: 'Dayton, OH', city: 'Dayton' }] } },
    settings,
  );
  const [hit] = await firstValueFrom(locations.geocodeSearch('12 Oak Ave'));
  expect(hit.parsedAddress?.city).toBe('Dayton');
});

test('an unknown address starts no search', async () => {
  const { platform, locations } = start({ 'GET /mapbox': { features: [] } });
  expect(await locations.addressSearch('nowhere')).toBeUndefined();
  expect(platform.sent).toHaveLength(1);
});

test.each([
  ['numbers', (degrees: number) => degrees],
  ['functions', (degrees: number) => () => degrees],
])('Google prefers results in the visible map, with its corners as %s', async (_name, as) => {
  const { platform, locations } = start({ 'GET /google': { results: [] } }, { geocodeProvider: 'google' });
  const corner = (lat: number, lng: number) => () => ({ lat: as(lat), lng: as(lng) });
  await firstValueFrom(locations.geocodeSearch('Oak', { getSouthWest: corner(1, 2), getNorthEast: corner(3, 4) }));
  expect(decodeURIComponent(platform.lines[0])).toBe(
    'GET /google/maps/api/geocode/json?address=Oak&region=us&components=country:us|country:ca&bounds=1,2|3,4',
  );
});

test('encodes special characters in typed text', async () => {
  const { platform, locations } = start({ 'GET /mapbox': { features: [] } });
  await firstValueFrom(locations.mapBoxPlaceSearch('a/b?c#d&e', 39, -84, true));
  expect(platform.lines).toEqual([
    'GET /mapbox/geocoding/v5/mapbox.places/a%2Fb%3Fc%23d%26e.json' +
      '?types=country,region,postcode,place&country=us,pr,vi,gu,mp,ca&proximity=-84,39',
  ]);
});

test('uses another provider only if the settings name it', async () => {
  const answers = { 'GET /mapbox': 500, 'GET /google': { predictions: [{ description: 'Dayton', place_id: 'p' }] } };
  const { locations } = start(answers);
  await expect(locations.placesSearch('Day')).rejects.toMatchObject({ status: 500 });
  CoreEnvironment.geocodeFallback = 'google';
  expect(await locations.placesSearch('Day')).toMatchObject([{ address: 'Dayton', place_id: 'p' }]);
});
