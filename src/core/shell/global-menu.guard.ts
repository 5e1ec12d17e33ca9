import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Goes with the navigation of a menu page that could not load: sending the guest back to it would go on for ever. */
export class FailedMenu {
  constructor(readonly slug: string) {}
}

/** Shows the menu of no restaurant in particular to those who have not begun an order; others get their restaurant's. */
@Injectable({ providedIn: 'root' })
export class GlobalMenuGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket, selectedLocation } = this.state();
    if (basket && CoreEnvironment.globalMenuAutoRedirect) {
      const slug = selectedLocation?.slug ?? basket.restaurant?.slug;
      const info = this.router.currentNavigation()?.extras.info;
      const hasFailed = info instanceof FailedMenu && info.slug === slug;
      return sendElsewhere(this.router, slug && !hasFailed ? ['/location', slug, 'menu'] : ['/']);
    }
    return !!CoreEnvironment.globalMenuId || sendElsewhere(this.router, ['/']);
  }
}
