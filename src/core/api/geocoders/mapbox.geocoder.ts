import { Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../../models/geocode.model';
import { optionalPair, Pairs, path } from '../platform-client.service';
import { Geocoder, GeocoderOfPlatform, Wanted, withProvider } from './geocoder';

const COUNTRIES: Pairs = [['country', 'us,pr,vi,gu,mp,ca']];

@Injectable({ providedIn: 'root' })
export class MapboxGeocoder extends GeocoderOfPlatform implements Geocoder {
  suggest(text: string, { lat, lng, regionsOnly, types }: Wanted = {}): Observable<PlacePrediction[]> {
    const kinds = types?.length ? types.join(',') : regionsOnly ? 'country,region,postcode,place' : 'address';
    return this.suggestOf(text, { lat, lng }, [['types', kinds]]);
  }

  /** Returns suggestions of the kinds in `filter`, or of all kinds. */
  suggestOf(text: string, { lat, lng }: Wanted, filter: Pairs = []): Observable<PlacePrediction[]> {
    const near = optionalPair('proximity', lat != null && lng != null && `${lng},${lat}`);
    return this.features(text, [...filter, ...COUNTRIES, ...near]).pipe(
      map((features) => features.map((feature) => new PlacePrediction(withProvider(feature)))),
    );
  }

  find(text: string): Observable<GeocodeResult[]> {
    return this.features(text, COUNTRIES).pipe(
      map((features) => features.map((feature) => new GeocodeResult(feature))),
    );
  }

  private features(text: string, query: Pairs): Observable<object[]> {
    const address = path`/mapbox/geocoding/v5/mapbox.places/${text}.json`;
    return this.ask<{ features: object[] }>(address, query).pipe(map(({ features }) => features));
  }
}
