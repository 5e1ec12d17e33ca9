import { ActionReducer } from '@ngrx/store';
import { AppStateAction } from './app-state';
import { KeptState, withKept } from './kept-state';
import { rehydrateAppState } from './rehydrate-app-state';
import { RootState } from './root.reducers';

/** An action whose type holds this word brings what was stored, as its payload. */
export const STORAGE_UPDATED = 'STORAGE_UPDATED';

type RootReducer = ActionReducer<RootState, AppStateAction>;

/** Takes in what `StateKeeper` has found in storage, and turns plain records into models. */
export function persistStateMetaReducer(reducer: RootReducer): RootReducer {
  return (state, action) => {
    const next = rehydrateAppState(reducer(state, action));
    return action.type.includes(STORAGE_UPDATED) ? withKept(next, action.payload as KeptState) : next;
  };
}
