/*
 * Connects the two location actions to their fields; `LocationPayloads` takes its types from the
 * same table, so a new action needs only an entry here.
 */
import { FieldPayloads, fieldReducer } from './field-reducer';
import { LocationState, LocationStateActionType as Type } from './location-state';

const FIELDS = {
  [Type.REQUEST_FLY_TO_LOCATION]: 'requestFlyToLocation',
  [Type.SCROLL_LOCATION_TO_VIEW]: 'scrollLocationToView',
} satisfies Record<string, keyof LocationState>;

export type LocationPayloads = FieldPayloads<LocationState, typeof FIELDS>;

export const locationStateReducer = fieldReducer<LocationState>(FIELDS);
