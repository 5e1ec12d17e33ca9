import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Passed with the navigation after a menu failed to load, so that the guard doesn't open it again and again. */
export class FailedMenu {
  constructor(readonly slug: string) {}
}

/** Allows "/menu" if `globalMenuId` is set. With `globalMenuAutoRedirect`, a guest with a basket is redirected. */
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
