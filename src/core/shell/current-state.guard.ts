import { Injectable, inject } from '@angular/core';
import { CanActivate } from '@angular/router';
import { StoreLoaderService } from '../facade/store-loader.service';

/** Holds a page that speaks of the bag or the member until both are known as they are now, not as they were kept. */
@Injectable({ providedIn: 'root' })
export class CurrentStateGuard implements CanActivate {
  private readonly kept = inject(StoreLoaderService);

  canActivate(): Promise<true> {
    return this.kept.isCurrent();
  }
}
