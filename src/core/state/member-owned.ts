import { WritableSignal, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AppStateSelectors } from './app-state-selectors.service';
import { memberKey } from './member';

/**
 * A value that belongs to the signed-in member. Becomes `undefined` when the member changes, because pages in the
 * navigation stack and services stay after a sign-out.
 */
export function memberOwned<T>(): WritableSignal<T | undefined> {
  const member = toSignal(inject(AppStateSelectors).authentication.pipe(map(memberKey)));
  return linkedSignal<string | null | undefined, T | undefined>({ source: member, computation: () => undefined });
}
