import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import type { Payloads } from './root.reducers';

export type ActionName = keyof Payloads;
export type PayloadOf<Name extends ActionName> = Payloads[Name];

/** An action that went to the store, with which most operations complete. */
export interface Dispatched<T = unknown> {
  type: string;
  payload: T;
}

/** Writes into the store: `private readonly dispatch = dispatcher()`. The reducers' tables say what each action carries. */
export function dispatcher() {
  const store = inject(Store);
  return <Name extends ActionName, T extends PayloadOf<Name>>(type: Name, payload: T): Dispatched<T> => {
    const action = { type, payload };
    store.dispatch(action);
    return action;
  };
}
