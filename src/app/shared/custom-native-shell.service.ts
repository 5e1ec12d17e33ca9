import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { first, map } from 'rxjs';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { callbackRoute } from '../../core/util/callback-route';
import { Environment } from '../settings/environment';

/** Opens external pages for the brand's screens, and returns to the app after a sign-in there. */
@Injectable({ providedIn: 'root' })
export class CustomNativeShellService extends NativeShellService {
  private readonly router = inject(Router);

  protected override openOutside(address: string, inApp: boolean): void {
    if (!this.platform.is('hybrid')) window.open(address, '_self', 'noopener, noreferrer');
    else if (inApp || Environment.supportsInAppBrowser) this.openInApp(address);
    else window.open(address, '_system');
  }

  /** Clears the in-app browser's data, because it may contain another guest's session. */
  private openInApp(address: string): void {
    const browser = this.browser.open(address, 'location=yes,clearcache=yes,cleardata=yes,clearsessioncache=yes');
    browser.loadStart
      .pipe(
        map((page) => callbackRoute(page, Environment.cognitoCallbackRedirectUri)),
        first((route) => route !== null, null),
      )
      .subscribe((route) => {
        if (route === null) return;
        void this.router.navigateByUrl(route);
        browser.close();
      });
  }

  /** Always offers the app's own page in the settings. */
  override askToGoToSettings(kind: string): Promise<boolean> {
    return super.askToGoToSettings(kind, true);
  }

  openAppSetting(): Promise<boolean> {
    return this.openAppSettings(true);
  }
}
