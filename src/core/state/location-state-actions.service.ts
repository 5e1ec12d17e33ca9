/*
 * Sends requests to the location slice, where a new request replaces the previous one of its kind.
 */
import { Injectable } from '@angular/core';
import { dispatcher } from './dispatcher';
import { LocationStateActionType } from './location-state';

@Injectable({ providedIn: 'root' })
export class LocationStateActions extends LocationStateActionType {
  private readonly dispatch = dispatcher();

  requestFlyToLocation(fly: boolean) {
    this.dispatch(LocationStateActions.REQUEST_FLY_TO_LOCATION, fly);
  }

  /** Without `id`, removes the request. */
  async scrollLocationToView(id?: number) {
    // Sending the same id twice doesn't make the selector emit again, unless the request was
    // removed in between.
    this.dispatch(LocationStateActions.SCROLL_LOCATION_TO_VIEW, id);
  }
}
