/*
 * Signs a person in with Facebook and gives the same `SocialUser` result on both platforms.
 * `CoreEnvironment.isMobileApp` is read at each call and picks the path. The permissions reach
 * only the phone's plug-in, as the browser path requests a fixed scope.
 */
import { Injectable, inject } from '@angular/core';
import { FacebookLogin } from '../../core/native/facebook-login.adapter';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { SharedSignInService } from './shared-sign-in.service';
import { SocialUser, facebookUser } from './social-user';

/** For other brands. Signs in with Facebook directly: with the phone's plug-in, or with Facebook's script in a browser. */
@Injectable({ providedIn: 'root' })
export class FacebookSignInService {
  private readonly phone = inject(FacebookLogin);
  private readonly browser = inject(SharedSignInService);

  handleLogin(permissions?: string[]): Promise<SocialUser> {
    return CoreEnvironment.isMobileApp ? this.nativeLogin(permissions) : this.webSignIn();
  }

  /**
   * The default also applies when `handleLogin` is called without permissions, because it passes
   * on undefined.
   */
  async nativeLogin(permissions = ['public_profile', 'email']): Promise<SocialUser> {
    const session = await this.phone.login(permissions);
    // Without a session the promise rejects, and the profile isn't requested.
    if (!session) throw new Error('Not signed in.');
    return facebookUser(session, await this.phone.getProfile());
  }

  webSignIn(): Promise<SocialUser> {
    return this.browser.signIn('FACEBOOK');
  }
}
