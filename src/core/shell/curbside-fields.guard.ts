import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { isMissingDetail } from '../models/curbside-field';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Prevents the payment of a curbside order without the car's details. */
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
