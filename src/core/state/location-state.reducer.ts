import { AppStateAction } from './app-state-action';
import { LocationState, LocationStateActionType as Type } from './location-state.model';

const FIELDS: Record<string, keyof LocationState | undefined> = {
  [Type.REQUEST_FLY_TO_LOCATION]: 'requestFlyToLocation',
  [Type.SCROLL_LOCATION_TO_VIEW]: 'scrollLocationToView',
};

export function locationStateReducer(state: LocationState = {}, { type, payload }: AppStateAction): LocationState {
  const field = FIELDS[type];
  return field ? { ...state, [field]: payload } : state;
}
