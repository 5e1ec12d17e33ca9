import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { GorvelLocationService } from '../../core/api/gorvel-location.service';
import { PlacePrediction } from '../../core/models/geocode.model';

/** Lets Mapbox suggest places of every kind, even if the caller wants only one. */
@Injectable({ providedIn: 'root' })
export class CustomGorvelLocationService extends GorvelLocationService {
  override mapBoxPlaceSearch(text: string, lat?: number | null, lng?: number | null): Observable<PlacePrediction[]> {
    return this.mapbox.suggestOf(text, { lat, lng });
  }
}
