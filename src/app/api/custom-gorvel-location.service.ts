import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { GorvelLocationService } from '../../core/api/gorvel-location.service';
import { PlacePrediction } from '../../core/models/geocode.model';

/** The brand suggests places of every kind, whatever kind is asked for. */
@Injectable({ providedIn: 'root' })
export class CustomGorvelLocationService extends GorvelLocationService {
  override mapBoxPlaceSearch(text: string, lat?: number | null, lng?: number | null): Observable<PlacePrediction[]> {
    return this.mapbox.suggestOf(text, { lat, lng });
  }
}
