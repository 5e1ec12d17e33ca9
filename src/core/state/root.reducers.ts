import { ActionReducerMap } from '@ngrx/store';
import { AppState, AppStateAction } from './app-state';
import { appStateReducer } from './app-state.reducer';
import { EventState } from './event-state';
import { eventStateReducer } from './event-state.reducer';
import { LocalAppState } from './local-app-state';
import { localAppStateReducer } from './local-app-state.reducer';
import { LocationState } from './location-state';
import { locationStateReducer } from './location-state.reducer';

/** The whole store. */
export interface RootState {
  appState: AppState;
  eventState: EventState;
  locationState: LocationState;
  localAppState: LocalAppState;
}

export const rootReducers: ActionReducerMap<RootState, AppStateAction> = {
  appState: appStateReducer,
  eventState: eventStateReducer,
  locationState: locationStateReducer,
  localAppState: localAppStateReducer,
};
