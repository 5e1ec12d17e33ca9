import { Injectable, inject } from '@angular/core';
import { CanActivate } from '@angular/router';
import { ThanxService } from '../identity/thanx.service';
import { CoreEnvironment } from '../settings/core-environment';
import { hostedSignIn } from './hosted-sign-in';

@Injectable({ providedIn: 'root' })
export class ThanxLoginGuard implements CanActivate {
  private readonly thanx = inject(ThanxService);
  private readonly openSignIn = hostedSignIn();

  canActivate(): boolean {
    const { thanx: isUsed, thanxRedirectUri: callback } = CoreEnvironment;
    return this.openSignIn({ isUsed, page: this.thanx.redirectUri(), callback });
  }
}
