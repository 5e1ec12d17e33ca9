/*
 * Reads the location slice, as a signal for the whole record and as an observable for each
 * request. A new subscriber also gets a request that was made earlier.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { RootState } from './root.reducers';

@Injectable({ providedIn: 'root' })
export class LocationStateSelectors {
  private readonly store = inject<Store<RootState>>(Store);

  readonly now = this.store.selectSignal((root) => root.locationState);

  readonly requestFlyToLocation = this.store.select((root) => root.locationState.requestFlyToLocation);
  readonly scrollLocationToView = this.store.select((root) => root.locationState.scrollLocationToView);
}
