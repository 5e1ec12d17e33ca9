import { Injectable, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router } from '@angular/router';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Older product links have no restaurant. If one is selected, opens the product there. */
@Injectable({ providedIn: 'root' })
export class LegacyProductRouteGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate({ params }: ActivatedRouteSnapshot): boolean {
    const slug = this.state().selectedLocation?.slug;
    if (!slug) return true;
    return sendElsewhere(this.router, ['/location', slug, 'menu', params['category'], params['product']]);
  }
}
