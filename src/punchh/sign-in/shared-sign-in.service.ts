/*
 * Loads Facebook's script on demand, asks for a login and then for the profile, and merges both
 * into a `SocialUser`. The script's callbacks are wrapped in promises so that the steps can be
 * awaited in order. The loaded script lives on `window.FB`, which later sign-ins reuse.
 */
import { Injectable, inject } from '@angular/core';
import { FacebookProfile } from '../../core/native/facebook-login.adapter';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { TemplateService } from '../../core/util/template.service';
import { SocialUser, facebookUser } from './social-user';

const SCRIPT = 'https://connect.facebook.net/en_US/sdk.js';

interface FacebookScript {
  init(options: { appId?: string; version: string }): void;
  login(
    callback: (answer: { authResponse?: { accessToken: string; userID: string } | null }) => void,
    options: { scope: string },
  ): void;
  api(path: string, query: { fields: string }, callback: (profile: FacebookProfile) => void): void;
}

/** Signs in with another service's script in a browser. Supports only Facebook. */
@Injectable({ providedIn: 'root' })
export class SharedSignInService {
  private readonly scripts = inject(TemplateService);

  signIn(providerId: string): Promise<SocialUser> {
    return this.executeLogin(providerId);
  }

  /**
   * Being async, it reports an unsupported provider as a rejected promise and doesn't throw at the
   * caller directly.
   */
  async executeLogin(providerId: string): Promise<SocialUser> {
    if (providerId !== 'FACEBOOK') throw new Error(`Nobody can sign in with ${providerId}.`);
    const facebook = await this.loadFacebook();
    const session = await new Promise<{ accessToken: string; userID: string }>((resolve, reject) =>
      facebook.login(
        ({ authResponse }) => (authResponse ? resolve(authResponse) : reject(new Error('Not signed in.'))),
        {
          scope: 'email,public_profile',
        },
      ),
    );
    const profile = await new Promise<FacebookProfile>((callback) =>
      facebook.api('/me', { fields: 'name,email' }, callback),
    );
    return facebookUser({ token: session.accessToken, userId: session.userID }, profile);
  }

  private async loadFacebook(): Promise<FacebookScript> {
    const known = loaded();
    // A script that is already on the page is returned as it is, without a second `init`.
    if (known) return known;
    await this.scripts.loadScript(SCRIPT);
    const facebook = loaded();
    if (!facebook) throw new Error('Facebook could not be reached.');
    // `init` has to run before `login` and `api`, so the script is handed out only afterwards.
    facebook.init({ appId: CoreEnvironment.facebookAppId, version: 'v21.0' });
    return facebook;
  }
}

/**
 * Looks at the window anew at each call, because `FB` appears only once the script has run.
 */
function loaded(): FacebookScript | undefined {
  return (window as { FB?: FacebookScript }).FB;
}
