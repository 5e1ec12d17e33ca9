/*
 * Sends restaurant lookups to the platform and address lookups to a geocoder. Restaurant requests
 * go through `PlatformClient` with a 300-second cache and a calendar window. Address requests go
 * to one of three geocoders, most of them to the one that `geocoder` picks from the settings at
 * the time of the call. `addressSearch` joins both paths: the coordinates of the first hit become
 * the centre of `search`.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../models/geocode.model';
import { LocationEvent } from '../models/location-event.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { calendarWindow } from './calendar-window';
import { Geocoder } from './geocoders/geocoder';
import { GoogleGeocoder, MapBounds } from './geocoders/google.geocoder';
import { MapboxGeocoder } from './geocoders/mapbox.geocoder';
import { RadarGeocoder } from './geocoders/radar.geocoder';
import { CacheOptions, path, PlatformClient } from './platform-client.service';

/** Finds restaurants, coordinates of addresses, and suggestions for typed text. */
@Injectable({ providedIn: 'root' })
export class GorvelLocationService {
  /**
   * Evaluated once, when the service is created, whereas `storesUrl` and `idPath` read their
   * settings at each call.
   */
  readonly storesRef = CoreEnvironment.supportsAPIv5 ? 'stores' : 'restaurants';
  private readonly platform = inject(PlatformClient);
  protected readonly google = inject(GoogleGeocoder);
  protected readonly mapbox = inject(MapboxGeocoder);
  protected readonly radar = inject(RadarGeocoder);

  /** Returns restaurants near a point, nearest first. */
  search(
    lat: number,
    long: number,
    radius = CoreEnvironment.locationSearchRadius || 20,
    limit = CoreEnvironment.locationSearchLimit || 6,
  ): Promise<Restaurant[] | undefined> {
    // A radius or limit setting of 0 counts as unset and gives 20 or 6, but an argument of 0 is
    // sent as it is. Hidden references travel as one parameter: `['12', '40']` becomes "12,40".
    return this.platform.send('get', `${this.storesUrl}/near`, {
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

  /**
   * Sends no exclusion list, so this request doesn't leave out the restaurants that `search`
   * hides.
   */
  locations(): Promise<Restaurant[] | undefined> {
    return this.platform.send('get', `${this.storesUrl}/`, {
      cache: { seconds: 300, builder: 'restaurants' },
      query: calendarWindow(7),
    });
  }

  /**
   * Returns the restaurant, or `undefined` if it doesn't exist. Cards don't need the menu, which is by far the largest
   * part.
   */
  async location(
    idOrSlug: number | string,
    { bySlug = false, force = false, withMenu = true } = {},
  ): Promise<Restaurant | undefined> {
    const text = String(idOrSlug);
    // `Number` turns blank text into 0, so without the `trim` check a blank text would count as an
    // ID. "42" is looked up by ID, "main-street" by slug.
    const byId = !bySlug && text.trim() !== '' && !Number.isNaN(Number(text));
    const url = this.storesUrl + (byId ? this.idPath(text) : path`/byslug/${text}`);
    const found = await this.findStore(url, {
      ...(withMenu ? { builder: 'restaurant', key: `${text}-info` } : { builder: 'restaurantByRef' }),
      refresh: force,
    });
    // Some slugs consist of digits.
    const mayBeSlug = byId && !/[a-z]/i.test(text);
    // "123" is tried as an ID first, and as a slug only if that finds nothing. The second call
    // can't recurse again, because `bySlug` makes `byId` false. A failure other than 404 rejects
    // before this line, so it never leads to the slug lookup.
    return found ?? (mayBeSlug ? this.location(text, { bySlug: true, withMenu }) : undefined);
  }

  /**
   * Doesn't go through `findStore`, so a 404 isn't turned into `undefined` here.
   */
  locationByRef(ref: string): Promise<Restaurant | undefined> {
    return this.platform.send('get', this.storesUrl + path`/byref/${ref}`, {
      cache: { seconds: 300, builder: 'restaurantByRef' },
      query: calendarWindow(10),
    });
  }

  /** Returns restaurants near a typed address; `undefined` if the address is unknown or the response is empty. */
  async addressSearch(text: string): Promise<Restaurant[] | undefined> {
    // Only the first hit counts. An empty list leaves `hit` undefined, and the platform isn't
    // asked.
    const [hit] = await firstValueFrom(this.geocoder().find(text));
    return hit && this.search(hit.latitude, hit.longitude);
  }

  /** Returns suggestions for typed text. If Google or Mapbox fails, uses the other if `geocodeFallback` names it. */
  placesSearch(
    text: string,
    sessionToken?: string | null,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
    types?: string[],
  ): Promise<PlacePrediction[]> {
    // These are functions, so that the second provider isn't asked before the first has failed.
    // Only Google gets the session token, and only Mapbox gets `types`.
    const google = () => this.googlePlaceSearch(text, sessionToken, lat, lng, regionsOnly);
    const mapbox = () => this.mapBoxPlaceSearch(text, lat, lng, regionsOnly, types);
    // Compares instances, which works because `geocoder` returns the injected objects themselves.
    // Radar has no fallback.
    switch (this.geocoder()) {
      case this.radar:
        return firstValueFrom(this.radarPlaceSearch(text, regionsOnly));
      case this.mapbox:
        return withFallback(mapbox, 'google', google);
      default:
        return withFallback(google, 'mapbox', mapbox);
    }
  }

  googlePlaceSearch(
    text: string,
    sessionToken?: string | null,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
  ): Observable<PlacePrediction[]> {
    return this.google.suggest(text, { sessionToken, lat, lng, regionsOnly });
  }

  mapBoxPlaceSearch(
    text: string,
    lat?: number | null,
    lng?: number | null,
    regionsOnly?: boolean,
    types?: string[],
  ): Observable<PlacePrediction[]> {
    return this.mapbox.suggest(text, { lat, lng, regionsOnly, types });
  }

  radarPlaceSearch(text: string, regionsOnly?: boolean): Observable<PlacePrediction[]> {
    return this.radar.suggest(text, { regionsOnly });
  }

  /** Finds the coordinates of an address. Google prefers results inside `bounds`, the visible map. */
  geocodeSearch(text: string, bounds?: MapBounds | null, useFallback = false): Observable<GeocodeResult[]> {
    // The default provider applies only to `undefined`, so `false` or an unset fallback must be
    // converted first. With `useFallback` but no configured fallback, the usual provider answers.
    const geocoder = this.geocoder((useFallback && CoreEnvironment.geocodeFallback) || undefined);
    if (geocoder === this.google) return this.google.findNear(text, bounds);
    return geocoder === this.radar ? this.radar.findTyped(text) : geocoder.find(text);
  }

  /**
   * Asks Google even if the settings name another provider, as does `geocodeByPlaceId`.
   */
  placesDetail(placeId: string, sessionToken?: string | null): Observable<GeocodeResult> {
    return this.google.detailsOf(placeId, sessionToken);
  }

  /**
   * Any name other than "radar" and "mapbox", also a missing one, gives Google.
   */
  private geocoder(name = CoreEnvironment.geocodeProvider): Geocoder {
    return name === 'radar' ? this.radar : name === 'mapbox' ? this.mapbox : this.google;
  }

  private get storesUrl(): string {
    return `${CoreEnvironment.apiBaseUrl}/${this.storesRef}`;
  }

  private idPath(id: string): string {
    // Without a client ID, `includes` isn't called and the negation gives true, so the version
    // setting alone decides.
    const oneForAll = CoreEnvironment.supportsAPIv5 && !CoreEnvironment.apiClientId?.includes('zuld');
    return oneForAll ? path`/by-id-ref-or-slug/${id}` : path`/${id}`;
  }

  /** The platform responds to an unknown restaurant with 404 or an empty list. */
  private async findStore(url: string, cache: CacheOptions): Promise<Restaurant | undefined> {
    try {
      // The `await` is necessary: without it, a rejection would bypass the `catch` below, and a
      // 404 would reach the caller.
      return await this.platform.send('get', url, {
        cache: { seconds: 300, ...cache },
        query: calendarWindow(CoreEnvironment.maxCalendarDayRequest || 7),
      });
    } catch (failure) {
      // Other failures must still reject, otherwise a lost connection would look like a restaurant
      // that doesn't exist.
      if (failure instanceof HttpErrorResponse && failure.status === 404) return undefined;
      throw failure;
    }
  }

  // For other brands.
  async getLocationEvents(id?: number | string | null): Promise<LocationEvent[]> {
    // A missing ID, an empty one and the number 0 all request "/events/0".
    const url = CoreEnvironment.apiBaseUrl + path`/${CoreEnvironment.apiClientId}/events/${id || '0'}`;
    const answer = await this.platform.send<{ results: object[] }>('get', url);
    return answer.results.map((event) => new LocationEvent(event));
  }

  geocodeByPlaceId(placeId: string): Observable<GeocodeResult[]> {
    return this.google.findPlace(placeId);
  }
}

/**
 * Tries the second source only if the first fails. An empty list is a success and doesn't cause a
 * fallback, but a stream that completes without a value is a failure.
 */
async function withFallback<T>(first: () => Observable<T>, fallback: string, second: () => Observable<T>): Promise<T> {
  try {
    return await firstValueFrom(first());
  } catch (failure) {
    // If Google fails and the setting is "mapbox", Mapbox is asked. With any other setting, the
    // caller gets Google's failure. If the second source fails too, the caller gets that later
    // failure.
    if (CoreEnvironment.geocodeFallback !== fallback) throw failure;
    return firstValueFrom(second());
  }
}
