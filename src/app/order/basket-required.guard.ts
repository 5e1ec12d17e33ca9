import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';

/** A bag belongs to a restaurant. */
@Injectable({ providedIn: 'root' })
export class BasketRequiredGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket, selectedLocation } = this.state();
    return (!!basket && !!selectedLocation) || sendElsewhere(this.router, ['/']);
  }
}
