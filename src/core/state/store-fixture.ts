import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { AppStateSelectors } from './app-state-selectors.service';
import { ActionName } from './dispatcher';
import { rootReducers } from './root.reducers';
import { StateKeeper } from './state-keeper.service';
import { storeConfig } from './store-config';

/** Starts the app's state with the content of local storage. A second call simulates the next start. */
export function launchStore() {
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({ providers: [provideStore(rootReducers, storeConfig)] });
  const store = TestBed.inject(Store);
  const keeper = TestBed.inject(StateKeeper);
  return {
    store,
    keeper,
    selectors: TestBed.inject(AppStateSelectors),
    dispatch: (type: ActionName, payload?: unknown) => store.dispatch({ type, payload }),
  };
}
