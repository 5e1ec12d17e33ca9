import { Injectable, inject } from '@angular/core';
import { first } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { OAuthToken } from '../models/auth-token.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';

const HOUR = 3600;

/** For other brands, which can renew a SessionM session that ends within an hour. Checks the first complete token. */
@Injectable({ providedIn: 'root' })
export class OAuthRefreshWatcherService {
  constructor() {
    const actions = inject(AppStateActions);
    const isWhole = (token?: OAuthToken | null) => !!(token?.access_token && token.created_at && token.expires_in);
    inject(AppStateSelectors)
      .authenticationOauth.pipe(first(isWhole))
      .subscribe((token) => {
        if (token!.expires_at <= Date.now() / 1000 + HOUR) void actions.refreshSessionMAuthentication();
      });
  }
}
