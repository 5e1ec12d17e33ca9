import { RootStoreConfig } from '@ngrx/store';
import { AppStateAction } from './app-state';
import { persistStateMetaReducer } from './persist-state.meta-reducer';
import { RootState } from './root.reducers';

/** How the store of `rootReducers` is set up, in the app as in tests. */
export const storeConfig: RootStoreConfig<RootState, AppStateAction> = {
  metaReducers: [persistStateMetaReducer],
  // The checks would freeze all that stands in the state, a map too.
  runtimeChecks: { strictStateImmutability: false, strictActionImmutability: false },
};
