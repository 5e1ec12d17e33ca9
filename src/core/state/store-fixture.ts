import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { AppStateSelectors } from './app-state-selectors.service';
import { ActionName } from './dispatcher';
import { rootReducers } from './root.reducers';
import { StateKeeper } from './state-keeper.service';
import { storeConfig } from './store-config';

/** The store of the app, with what local storage holds. A second call in a test is the next launch. */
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
