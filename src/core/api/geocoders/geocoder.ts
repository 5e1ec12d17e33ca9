import { HttpClient } from '@angular/common/http';
import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../../models/geocode.model';
import { CoreEnvironment } from '../../settings/core-environment';
import { ApiHelper } from '../api-helper.service';
import { Pairs } from '../platform-client.service';

/** Filters and preferences for suggestions. */
export interface Wanted {
  lat?: number | null;
  lng?: number | null;
  regionsOnly?: boolean;
  /** Kinds of places, in the provider's terms. */
  types?: string[];
  /** Combines the requests of one search, so that the provider bills them as one. */
  sessionToken?: string | null;
}

/** A provider that suggests addresses for typed text and finds their coordinates. */
export interface Geocoder {
  suggest(text: string, wanted?: Wanted): Observable<PlacePrediction[]>;
  find(text: string): Observable<GeocodeResult[]>;
}

/** Base for providers that are called through the platform. */
export abstract class GeocoderOfPlatform {
  private readonly http = inject(HttpClient);
  private readonly api = inject(ApiHelper);

  protected ask<T>(rest: string, query: Pairs): Observable<T> {
    return this.http.get<T>(CoreEnvironment.apiBaseUrl + rest, { params: this.api.createParams(query) });
  }
}

/** Adds the name of the provider in the settings, by which results of Radar are recognised. */
export function withProvider(record: object): object {
  return { ...record, provider: CoreEnvironment.geocodeProvider };
}
