import { Injectable, inject } from '@angular/core';
import { CanActivate } from '@angular/router';
import { StoreLoaderService } from '../facade/store-loader.service';

/** Waits until basket and member are reloaded, but only a few seconds, because the stored ones may be old. */
@Injectable({ providedIn: 'root' })
export class CurrentStateGuard implements CanActivate {
  private readonly kept = inject(StoreLoaderService);

  canActivate(): Promise<true> {
    return this.kept.waitUntilCurrent();
  }
}
