import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { LocationStateActionType } from './location-state';

@Injectable({ providedIn: 'root' })
export class LocationStateActions extends LocationStateActionType {
  private readonly store = inject(Store);

  requestFlyToLocation(fly: boolean) {
    this.store.dispatch({ type: LocationStateActions.REQUEST_FLY_TO_LOCATION, payload: fly });
  }

  async scrollLocationToView(id: number) {
    this.store.dispatch({ type: LocationStateActions.SCROLL_LOCATION_TO_VIEW, payload: id });
  }
}
