/*
 * Defines the four slices of the store and assigns a reducer to each. NgRx passes every action to
 * all four reducers, so an action type must have one meaning across the slices.
 */
import { ActionReducerMap } from '@ngrx/store';
import { AppState, AppStateAction } from './app-state';
import { AppPayloads, appStateReducer } from './app-state.reducer';
import { EventState } from './event-state';
import { EventPayloads, eventStateReducer } from './event-state.reducer';
import { LocalAppState } from './local-app-state';
import { LocalAppPayloads, localAppStateReducer } from './local-app-state.reducer';
import { LocationState } from './location-state';
import { LocationPayloads, locationStateReducer } from './location-state.reducer';

/**
 * The stored entry uses these names as keys too, so text saved under an old name wouldn't match a
 * renamed slice.
 */
export interface RootState {
  appState: AppState;
  eventState: EventState;
  locationState: LocationState;
  localAppState: LocalAppState;
}

/** The payload of each action. */
export type Payloads = AppPayloads & EventPayloads & LocationPayloads & LocalAppPayloads;

export const rootReducers: ActionReducerMap<RootState, AppStateAction> = {
  appState: appStateReducer,
  eventState: eventStateReducer,
  locationState: locationStateReducer,
  localAppState: localAppStateReducer,
};
