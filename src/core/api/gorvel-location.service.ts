import { HttpClient, HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom, map, Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../models/geocode.model';
import { LocationEvent } from '../models/location-event.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { ApiHelper } from './api-helper.service';
import { calendarWindow } from './calendar-window';
import { given, Pairs, path, PlatformClient } from './platform-client.service';

/** Google's maps answer these when called, others hold them as numbers. */
interface Corner {
  lat: number | (() => number);
  lng: number | (() => number);
}

/** The part of the map that is in view. */
export interface MapBounds {
  getSouthWest(): Corner;
  getNorthEast(): Corner;
}

const MAPBOX_COUNTRIES: Pairs = [['country', 'us,pr,vi,gu,mp,ca']];

/** Finds restaurants, turns addresses into points and typed text into suggestions. */
@Injectable({ providedIn: 'root' })
export class GorvelLocationService {
  readonly storesRef = CoreEnvironment.supportsAPIv5 ? 'stores' : 'restaurants';
  private readonly platform = inject(PlatformClient);
  private readonly http = inject(HttpClient);
  private readonly api = inject(ApiHelper);

  /** Restaurants near a point, nearest first. */
  search(
    lat: number,
    long: number,
    radius = CoreEnvironment.locationSearchRadius || 20,
    limit = CoreEnvironment.locationSearchLimit || 6,
  ): Promise<Restaurant[] | undefined> {
    return this.platform.model('get', `${this.storesUrl}/near`, {
      cache: { seconds: 300, builder: 'restaurants' },
      query: [
        ['lat', String(lat)],
        ['long', String(long)],
        ['radius', String(radius)],
        ['limit', String(limit)],
        ...calendarWindow(7),
        ['gorvel_exclude_extref', (CoreEnvironment.hiddenLocationExtRefs ?? []).join(',')],
      ],
    });
  }

  locations(): Promise<Restaurant[] | undefined> {
    return this.platform.model('get', `${this.storesUrl}/`, {
      cache: { seconds: 300, builder: 'restaurants' },
      query: calendarWindow(7),
    });
  }

  /** A restaurant with its menu, or nothing when there is none of that name. */
  async location(idOrSlug: number | string, { bySlug = false, force = false } = {}): Promise<Restaurant | undefined> {
    const text = String(idOrSlug);
    const byId = !bySlug && text.trim() !== '' && !Number.isNaN(Number(text));
    const url = this.storesUrl + (byId ? this.idPath(text) : path`/byslug/${text}`);
    const { body, model } = await this.findStore(url, text, force);
    // A slug may consist of digits alone.
    const nothing = body === undefined || (Array.isArray(body) && !body.length);
    if (byId && nothing && !/[a-z]/i.test(text)) return this.location(text, { bySlug: true });
    return model;
  }

  locationByRef(ref: string): Promise<Restaurant | undefined> {
    return this.platform.model('get', this.storesUrl + path`/byref/${ref}`, {
      cache: { seconds: 300, builder: 'restaurantByRef' },
      query: calendarWindow(10),
    });
  }

  async getLocationEvents(id?: number | string | null): Promise<LocationEvent[]> {
    const url = CoreEnvironment.apiBaseUrl + path`/${CoreEnvironment.apiClientId}/events/${id || '0'}`;
    const answer = await this.platform.directBody<{ results: object[] }>('get', url);
    return answer.results.map((event) => new LocationEvent(event));
  }

  /** Restaurants near a typed address; nothing when the address is unknown. */
  async addressSearch(text: string): Promise<Restaurant[] | undefined> {
    const [hit] = await firstValueFrom(this.geocode(provider(), text));
    return hit && this.search(hit.latitude, hit.longitude);
  }

  /** Suggestions for typed text. When the provider fails, the one in the setting `geocodeFallback` is asked. */
  placesSearch(
    text: string,
    sessionToken?: string | null,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
    types?: string[],
  ): Promise<PlacePrediction[]> {
    const google = () => this.googlePlaceSearch(text, sessionToken, lat, lng, regionsOnly);
    const mapbox = () => this.mapBoxPlaceSearch(text, lat, lng, regionsOnly, types);
    if (provider() === 'radar') return firstValueFrom(this.radarPlaceSearch(text, regionsOnly));
    return provider() === 'mapbox' ? withFallback(mapbox, 'google', google) : withFallback(google, 'mapbox', mapbox);
  }

  googlePlaceSearch(
    text: string,
    sessionToken?: string | null,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
  ): Observable<PlacePrediction[]> {
    const query: Pairs = [
      ['input', text],
      ['radius', '32187'],
      ...given('types', regionsOnly && '(regions)'),
      ['components', 'country:us|country:pr|country:vi|country:gu|country:ca'],
      ...given('location', lat != null && lng != null && `${lat},${lng}`),
      ...given('sessiontoken', sessionToken),
    ];
    return this.ask<{ predictions: object[] }>('/google/maps/api/place/autocomplete/json', query).pipe(
      map(({ predictions }) => predictions.map((prediction) => new PlacePrediction(prediction))),
    );
  }

  mapBoxPlaceSearch(
    text: string,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
    types?: string[],
  ): Observable<PlacePrediction[]> {
    const kinds = types?.length ? types.join(',') : regionsOnly ? 'country,region,postcode,place' : 'address';
    return this.mapBoxSuggestions(text, lat, lng, [['types', kinds]]);
  }

  protected mapBoxSuggestions(text: string, lat?: number | null, lng?: number | null, filter: Pairs = []) {
    const near = given('proximity', lat != null && lng != null && `${lng},${lat}`);
    return this.ask<{ features: object[] }>(mapBoxPath(text), [...filter, ...MAPBOX_COUNTRIES, ...near]).pipe(
      map(({ features }) => features.map((feature) => new PlacePrediction(provided(feature)))),
    );
  }

  radarPlaceSearch(text: string, regionsOnly?: boolean): Observable<PlacePrediction[]> {
    const { radarLimitToCountries: countries, radarLimitRegionOnly: region } = CoreEnvironment;
    const query: Pairs = [
      ...given('layers', regionsOnly ? region : 'address'),
      ...given('country', countries?.join(',')),
    ];
    return this.askRadar('/v1/search/autocomplete', text, query).pipe(
      map((addresses) => addresses.map((entry) => new PlacePrediction(provided(entry)))),
    );
  }

  /** Points for a typed address. `bounds`, the map in view, only weighs for Google. */
  geocodeSearch(text: string, bounds?: MapBounds | null, useFallback = false): Observable<GeocodeResult[]> {
    const name = (useFallback && CoreEnvironment.geocodeFallback) || provider();
    if (name === 'radar') return this.askRadar('/v1/search/autocomplete', text).pipe(map(toHits));
    return this.geocode(name, text, [
      ['region', 'us'],
      ['components', 'country:us|country:ca'],
      ...boundsQuery(bounds),
    ]);
  }

  geocodeByPlaceId(placeId: string): Observable<GeocodeResult[]> {
    return this.googleGeocode([['place_id', placeId]]);
  }

  placesDetail(placeId: string, sessionToken?: string | null): Observable<GeocodeResult> {
    return this.ask<{ result: object }>('/google/maps/api/place/details/json', [
      ['placeid', placeId],
      ['fields', 'address_component,geometry'],
      ...given('sessiontoken', sessionToken),
    ]).pipe(map(({ result }) => new GeocodeResult(result)));
  }

  private get storesUrl(): string {
    return `${CoreEnvironment.apiBaseUrl}/${this.storesRef}`;
  }

  private idPath(id: string): string {
    const oneForAll = CoreEnvironment.supportsAPIv5 && !CoreEnvironment.apiClientId?.includes('zuld');
    return oneForAll ? path`/by-id-ref-or-slug/${id}` : path`/${id}`;
  }

  /** An unknown store has neither body nor model. */
  private async findStore(url: string, name: string, force: boolean) {
    try {
      return await this.platform.answer<Restaurant | undefined>('get', url, {
        cache: { seconds: 300, builder: 'restaurant', key: `${name}-info`, refresh: force },
        query: calendarWindow(CoreEnvironment.maxCalendarDayRequest || 7),
      });
    } catch (failure) {
      if (failure instanceof HttpErrorResponse && failure.status === 404) return { body: undefined, model: undefined };
      throw failure;
    }
  }

  private geocode(name: string, text: string, googleFilter: Pairs = []): Observable<GeocodeResult[]> {
    if (name === 'radar') return this.askRadar('/v1/geocode/forward', text).pipe(map(toHits));
    if (name === 'mapbox')
      return this.ask<{ features: object[] }>(mapBoxPath(text), MAPBOX_COUNTRIES).pipe(
        map(({ features }) => features.map((feature) => new GeocodeResult(feature))),
      );
    return this.googleGeocode([['address', text], ...googleFilter]);
  }

  private googleGeocode(query: Pairs): Observable<GeocodeResult[]> {
    return this.ask<{ results: object[] }>('/google/maps/api/geocode/json', query).pipe(
      map(({ results }) => results.map((result) => new GeocodeResult(result))),
    );
  }

  private ask<T>(rest: string, query: Pairs): Observable<T> {
    return this.http.get<T>(CoreEnvironment.apiBaseUrl + rest, { params: this.api.createParams(query) });
  }

  /** Radar is the one provider that the platform does not stand in front of. */
  private askRadar(rest: string, text: string, query: Pairs = []): Observable<object[]> {
    const headers = new HttpHeaders({ Authorization: CoreEnvironment.radarKey ?? '' });
    return this.http
      .get<{ addresses: object[] }>(`${CoreEnvironment.radarBaseUrl}${rest}`, {
        headers,
        params: this.api.createParams([['query', text], ...query]),
      })
      .pipe(map(({ addresses }) => addresses));
  }
}

function provider(): string {
  return CoreEnvironment.geocodeProvider || 'google';
}

function provided(record: object): object {
  return { ...record, provider: CoreEnvironment.geocodeProvider };
}

function toHits(addresses: object[]): GeocodeResult[] {
  return addresses.map((address) => new GeocodeResult(provided(address)));
}

function mapBoxPath(text: string): string {
  return path`/mapbox/geocoding/v5/mapbox.places/${text}.json`;
}

function boundsQuery(bounds?: MapBounds | null): Pairs {
  const corners = [bounds?.getSouthWest(), bounds?.getNorthEast()].filter((corner) => !!corner);
  const points = corners.map((corner) => [
    typeof corner.lat === 'function' ? corner.lat() : corner.lat,
    typeof corner.lng === 'function' ? corner.lng() : corner.lng,
  ]);
  return given('bounds', points.length === 2 && points.join('|'));
}

async function withFallback<T>(first: () => Observable<T>, fallback: string, second: () => Observable<T>): Promise<T> {
  try {
    return await firstValueFrom(first());
  } catch (failure) {
    if (CoreEnvironment.geocodeFallback !== fallback) throw failure;
    return firstValueFrom(second());
  }
}
