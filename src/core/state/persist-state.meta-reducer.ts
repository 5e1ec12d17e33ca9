import { ActionReducer } from '@ngrx/store';
import { AppStateAction } from './app-state';
import { KeptState, PERSISTED_STATE_KEY, parseKept, withKept } from './kept-state';
import { rehydrateAppState } from './rehydrate-app-state';
import { RootState } from './root.reducers';

/** An action whose type contains this text merges stored state: its payload, or else the entry in local storage. */
export const STORAGE_UPDATED = 'STORAGE_UPDATED';

type RootReducer = ActionReducer<RootState, AppStateAction>;

/** Merges the state that `StateKeeper` has found in storage, and converts plain records to models. */
export function persistStateMetaReducer(reducer: RootReducer): RootReducer {
  return (state, action) => {
    const next = rehydrateAppState(reducer(state, action));
    if (!action.type.includes(STORAGE_UPDATED)) return next;
    const kept = action.payload as KeptState | null | undefined;
    return kept?.appState ? withKept(next, kept) : withStored(next);
  };
}

function withStored(root: RootState): RootState {
  try {
    const text = localStorage.getItem(PERSISTED_STATE_KEY);
    return text ? withKept(root, parseKept(text)) : root;
  } catch (error) {
    // An exception in a reducer would prevent all later changes of the state.
    console.log('error parsing state ', error);
    return root;
  }
}
