import { WritableSignal, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AppStateSelectors } from './app-state-selectors.service';
import { memberKey } from './member';

/**
 * What a page keeps of the member who is signed in. It is unknown again as soon as somebody else is: a page can stay in
 * the navigation stack longer than its member.
 */
export function memberOwned<T>(): WritableSignal<T | undefined> {
  const member = toSignal(inject(AppStateSelectors).authentication.pipe(map(memberKey)));
  return linkedSignal<string | null | undefined, T | undefined>({ source: member, computation: () => undefined });
}
