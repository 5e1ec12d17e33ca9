import { HttpClient } from '@angular/common/http';
import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { GeocodeResult, PlacePrediction } from '../../models/geocode.model';
import { CoreEnvironment } from '../../settings/core-environment';
import { ApiHelper } from '../api-helper.service';
import { Pairs } from '../platform-client.service';

/** What may be suggested, and what weighs in it. */
export interface Wanted {
  lat?: number | null;
  lng?: number | null;
  regionsOnly?: boolean;
  /** Kinds of places, in the words of the provider. */
  types?: string[];
  /** Joins the questions of one search, so that the provider counts them as one. */
  sessionToken?: string | null;
}

/** A provider that turns typed text into suggestions, and addresses into points. */
export interface Geocoder {
  suggest(text: string, wanted?: Wanted): Observable<PlacePrediction[]>;
  find(text: string): Observable<GeocodeResult[]>;
}

/** For the providers that the platform stands in front of. */
export abstract class GeocoderOfPlatform {
  private readonly http = inject(HttpClient);
  private readonly api = inject(ApiHelper);

  protected ask<T>(rest: string, query: Pairs): Observable<T> {
    return this.http.get<T>(CoreEnvironment.apiBaseUrl + rest, { params: this.api.createParams(query) });
  }
}

/** Marks a hit with the provider in use, by which its record is read. */
export function provided(record: object): object {
  return { ...record, provider: CoreEnvironment.geocodeProvider };
}
