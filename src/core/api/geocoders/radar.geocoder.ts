import { HttpClient, HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { map, Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../../models/geocode.model';
import { CoreEnvironment } from '../../settings/core-environment';
import { ApiHelper } from '../api-helper.service';
import { optionalPair, Pairs } from '../platform-client.service';
import { Geocoder, Wanted, withProvider } from './geocoder';

const SUGGESTIONS = '/v1/search/autocomplete';

/** The only provider that the app calls directly, not through the platform. */
@Injectable({ providedIn: 'root' })
export class RadarGeocoder implements Geocoder {
  private readonly http = inject(HttpClient);
  private readonly api = inject(ApiHelper);

  suggest(text: string, { regionsOnly }: Wanted = {}): Observable<PlacePrediction[]> {
    const { radarLimitToCountries: countries, radarLimitRegionOnly: region } = CoreEnvironment;
    const query: Pairs = [
      ...optionalPair('layers', regionsOnly ? region : 'address'),
      ...optionalPair('country', countries?.join(',')),
    ];
    return this.ask(SUGGESTIONS, text, query).pipe(
      map((addresses) => addresses.map((address) => new PlacePrediction(withProvider(address)))),
    );
  }

  find(text: string): Observable<GeocodeResult[]> {
    return this.ask('/v1/geocode/forward', text).pipe(map(toHits));
  }

  /** Returns the coordinates of suggestions, which also match incomplete text. */
  findTyped(text: string): Observable<GeocodeResult[]> {
    return this.ask(SUGGESTIONS, text).pipe(map(toHits));
  }

  private ask(rest: string, text: string, query: Pairs = []): Observable<object[]> {
    const headers = new HttpHeaders({ Authorization: CoreEnvironment.radarKey ?? '' });
    const params = this.api.createParams([['query', text], ...query]);
    return this.http
      .get<{ addresses: object[] }>(CoreEnvironment.radarBaseUrl + rest, { headers, params })
      .pipe(map(({ addresses }) => addresses));
  }
}

function toHits(addresses: object[]): GeocodeResult[] {
  return addresses.map((address) => new GeocodeResult(withProvider(address)));
}
