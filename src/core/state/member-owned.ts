import { WritableSignal, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AppStateSelectors } from './app-state-selectors.service';
import { memberKey } from './member';

/**
 * A page's value that belongs to the signed-in member. Becomes `undefined` when the member changes, because a page can
 * stay in the navigation stack longer than its member.
 */
export function memberOwned<T>(): WritableSignal<T | undefined> {
  const member = toSignal(inject(AppStateSelectors).authentication.pipe(map(memberKey)));
  return linkedSignal<string | null | undefined, T | undefined>({ source: member, computation: () => undefined });
}
