import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Shows the menu of no restaurant in particular to those who have not begun an order; others get their restaurant's. */
@Injectable({ providedIn: 'root' })
export class GlobalMenuGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket, selectedLocation } = this.state();
    if (basket && CoreEnvironment.globalMenuAutoRedirect) {
      const slug = selectedLocation?.slug ?? basket.restaurant?.slug;
      // That page comes here when it could not load: sending the guest back to it would go on for ever.
      const isBack = this.router.url.startsWith(`/location/${slug}/menu`);
      return sendElsewhere(this.router, slug && !isBack ? ['/location', slug, 'menu'] : ['/']);
    }
    return !!CoreEnvironment.globalMenuId || sendElsewhere(this.router, ['/']);
  }
}
