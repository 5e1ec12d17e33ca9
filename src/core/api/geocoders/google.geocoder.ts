import { Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../../models/geocode.model';
import { optionalPair, Pairs } from '../platform-client.service';
import { Geocoder, GeocoderOfPlatform, Wanted } from './geocoder';

/** Google Maps has methods for these coordinates, other maps have numbers. */
interface Corner {
  lat: number | (() => number);
  lng: number | (() => number);
}

export interface MapBounds {
  getSouthWest(): Corner;
  getNorthEast(): Corner;
}

@Injectable({ providedIn: 'root' })
export class GoogleGeocoder extends GeocoderOfPlatform implements Geocoder {
  suggest(text: string, { lat, lng, regionsOnly, sessionToken }: Wanted = {}): Observable<PlacePrediction[]> {
    const query: Pairs = [
      ['input', text],
      ['radius', '32187'],
      ...optionalPair('types', regionsOnly && '(regions)'),
      ['components', 'country:us|country:pr|country:vi|country:gu|country:ca'],
      ...optionalPair('location', lat != null && lng != null && `${lat},${lng}`),
      ...optionalPair('sessiontoken', sessionToken),
    ];
    return this.ask<{ predictions: object[] }>('/google/maps/api/place/autocomplete/json', query).pipe(
      map(({ predictions }) => predictions.map((prediction) => new PlacePrediction(prediction))),
    );
  }

  find(text: string): Observable<GeocodeResult[]> {
    return this.geocode([['address', text]]);
  }

  /** Finds coordinates in the US and Canada. Prefers results inside `bounds`, but includes others. */
  findNear(text: string, bounds?: MapBounds | null): Observable<GeocodeResult[]> {
    return this.geocode([
      ['address', text],
      ['region', 'us'],
      ['components', 'country:us|country:ca'],
      ...boundsQuery(bounds),
    ]);
  }

  findPlace(placeId: string): Observable<GeocodeResult[]> {
    return this.geocode([['place_id', placeId]]);
  }

  detailsOf(placeId: string, sessionToken?: string | null): Observable<GeocodeResult> {
    return this.ask<{ result: object }>('/google/maps/api/place/details/json', [
      ['placeid', placeId],
      ['fields', 'address_component,geometry'],
      ...optionalPair('sessiontoken', sessionToken),
    ]).pipe(map(({ result }) => new GeocodeResult(result)));
  }

  private geocode(query: Pairs): Observable<GeocodeResult[]> {
    return this.ask<{ results: object[] }>('/google/maps/api/geocode/json', query).pipe(
      map(({ results }) => results.map((result) => new GeocodeResult(result))),
    );
  }
}

function boundsQuery(bounds?: MapBounds | null): Pairs {
  const corners = [bounds?.getSouthWest(), bounds?.getNorthEast()].filter((corner) => !!corner);
  const points = corners.map((corner) => [
    typeof corner.lat === 'function' ? corner.lat() : corner.lat,
    typeof corner.lng === 'function' ? corner.lng() : corner.lng,
  ]);
  return optionalPair('bounds', points.length === 2 && points.join('|'));
}
