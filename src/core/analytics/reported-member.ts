import { Observable, distinctUntilChanged, map } from 'rxjs';
import { User } from '../models/user.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** Returns the member's id for analytics services; `null` for a guest. */
export function reportedMember(user?: User | null): string | null {
  return user?.userguid ?? user?.userId ?? null;
}

/** Emits the id of the current member, then each change. */
export function reportedMembers(selectors: AppStateSelectors): Observable<string | null> {
  return selectors.authentication.pipe(map(reportedMember), distinctUntilChanged());
}

/** Whether the event is about a sign-in, sign-up or sign-out, so that it needs the member's id. */
export function isAccountEvent(name?: string): boolean {
  return /login|logout|sign_out|sign_up/.test(name ?? '');
}
