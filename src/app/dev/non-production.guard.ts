import { Injectable } from '@angular/core';
import { CanActivate } from '@angular/router';
import { Environment } from '../settings/environment';

/** Keeps developer pages out of production deployments. */
@Injectable({ providedIn: 'root' })
export class NonProductionGuard implements CanActivate {
  canActivate(): boolean {
    return !Environment.envName?.includes('prod');
  }
}
