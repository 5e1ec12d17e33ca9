import { Observable, distinctUntilChanged, map } from 'rxjs';
import { User } from '../models/user.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** By which the analytics services know a member; null for a guest. */
export function reportedMember(user?: User | null): string | null {
  return user?.userguid ?? user?.userId ?? null;
}

/** Who is signed in now, then each change. */
export function reportedMembers(selectors: AppStateSelectors): Observable<string | null> {
  return selectors.authentication.pipe(map(reportedMember), distinctUntilChanged());
}

/** Events about the account say whose it is. */
export function isAccountEvent(name?: string): boolean {
  return /login|logout|sign_out|sign_up/.test(name ?? '');
}
