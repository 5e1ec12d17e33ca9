import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import type { Payloads } from './root.reducers';

export type ActionName = keyof Payloads;
export type PayloadOf<Name extends ActionName> = Payloads[Name];

/** An action on the state. Operations that load data return it, even if the data was outdated and not stored. */
export interface Dispatched<T = unknown> {
  type: string;
  payload: T;
}

/**
 * Returns the function that changes the state: `private readonly dispatch = dispatcher()`. The reducers define the
 * payloads.
 */
export function dispatcher() {
  const store = inject(Store);
  return <Name extends ActionName, T extends PayloadOf<Name>>(type: Name, payload: T): Dispatched<T> => {
    const action = { type, payload };
    store.dispatch(action);
    return action;
  };
}
