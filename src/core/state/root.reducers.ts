import { ActionReducerMap } from '@ngrx/store';
import { EventState } from '../analytics/event-state/event-state';
import { eventStateReducer } from '../analytics/event-state/event-state.reducer';
import { AppState } from './app-state';
import { AppStateAction } from './app-state-action';
import { appStateReducer } from './app-state.reducer';
import { LocalAppState } from './local-app-state';
import { localAppStateReducer } from './local-app-state.reducer';
import { LocationState } from './location-state.model';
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
