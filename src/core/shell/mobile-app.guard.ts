import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { CoreEnvironment } from '../settings/core-environment';
import { sendElsewhere } from './send-elsewhere';

@Injectable({ providedIn: 'root' })
export class MobileAppGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);

  canActivate(): boolean {
    return (!!CoreEnvironment.isMobileApp && this.platform.is('hybrid')) || sendElsewhere(this.router, ['/']);
  }
}
