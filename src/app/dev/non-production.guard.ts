import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { sendElsewhere } from '../../core/shell/send-elsewhere';
import { Environment } from '../settings/environment';

@Injectable({ providedIn: 'root' })
export class NonProductionGuard implements CanActivate {
  private readonly router = inject(Router);

  canActivate(): boolean {
    return !Environment.envName?.includes('prod') || sendElsewhere(this.router, ['/not-found']);
  }
}
