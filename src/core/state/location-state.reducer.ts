import { fieldReducer } from './field-reducer';
import { LocationState, LocationStateActionType as Type } from './location-state';

export const locationStateReducer = fieldReducer<LocationState>({
  [Type.REQUEST_FLY_TO_LOCATION]: 'requestFlyToLocation',
  [Type.SCROLL_LOCATION_TO_VIEW]: 'scrollLocationToView',
});
