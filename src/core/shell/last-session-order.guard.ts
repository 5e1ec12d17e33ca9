import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** For pages about the last placed order. */
@Injectable({ providedIn: 'root' })
export class LastSessionOrderGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    return !!this.state().lastSessionOrder || sendElsewhere(this.router, ['/order/recent']);
  }
}
