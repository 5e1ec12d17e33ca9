/*
 * Opens a route only while the remote setting for in-store loyalty is on, and otherwise leads to
 * the root page.
 */
import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { RemoteConfigService } from '../../core/shell/remote-config.service';
import { sendElsewhere } from '../../core/shell/send-elsewhere';

/** Allows the member's code only if restaurants accept it. */
@Injectable({ providedIn: 'root' })
export class InStoreLoyaltyGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly remoteConfig = inject(RemoteConfigService);

  async canActivate(): Promise<boolean> {
    // The redirect runs only if the setting is off, and its result is then the guard's answer.
    return (await this.remoteConfig.isInStoreLoyaltyEnabled()) || sendElsewhere(this.router, ['/']);
  }
}
