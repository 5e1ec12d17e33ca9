import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { isMissingDetail } from '../models/curbside-field';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Nobody pays for a curbside order before the restaurant knows which car to look for. */
@Injectable({ providedIn: 'root' })
export class CurbsideFieldsGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket } = this.state();
    const lacksDetail = basket?.isCurbside() && basket.customfields?.some(isMissingDetail);
    return !lacksDetail || sendElsewhere(this.router, ['/order', 'my-bag']);
  }
}
