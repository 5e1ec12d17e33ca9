/** Requests between the finder's list and its map. */
export interface LocationState {
  /** Whether the map moves to the restaurants that it shows next. Without `enhancedMapFeatures`, it always does. */
  requestFlyToLocation?: boolean;
  /** The restaurant whose card the list scrolls to. */
  scrollLocationToView?: number;
}

/** Types of the actions on this slice, which `LocationStateActions` inherits as its own constants. */
export abstract class LocationStateActionType {
  static readonly REQUEST_FLY_TO_LOCATION = 'REQUEST_FLY_TO_LOCATION';
  static readonly SCROLL_LOCATION_TO_VIEW = 'SCROLL_LOCATION_TO_VIEW';
}
