import { Injectable, inject } from '@angular/core';
import { CanActivate } from '@angular/router';
import { StoreLoaderService } from '../facade/store-loader.service';

/** Waits until the stored basket and member are reloaded, because they may be old, but at most a few seconds. */
@Injectable({ providedIn: 'root' })
export class CurrentStateGuard implements CanActivate {
  private readonly kept = inject(StoreLoaderService);

  canActivate(): Promise<true> {
    return this.kept.waitUntilCurrent();
  }
}
