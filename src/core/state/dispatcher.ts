import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import type { Payloads } from './root.reducers';

export type ActionName = keyof Payloads;
export type PayloadOf<Name extends ActionName> = Payloads[Name];

/** An action that was sent to the store. Most operations return it. */
export interface Dispatched<T = unknown> {
  type: string;
  payload: T;
}

/**
 * Returns the function that changes the store: `private readonly dispatch = dispatcher()`. The reducers define the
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
