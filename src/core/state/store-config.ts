import { RootStoreConfig } from '@ngrx/store';
import { AppStateAction } from './app-state';
import { persistStateMetaReducer } from './persist-state.meta-reducer';
import { RootState } from './root.reducers';

/** The configuration of NgRx, for the app and for tests. */
export const storeConfig: RootStoreConfig<RootState, AppStateAction> = {
  metaReducers: [persistStateMetaReducer],
  // These checks would freeze everything in the state, even the map object.
  runtimeChecks: { strictStateImmutability: false, strictActionImmutability: false },
};
