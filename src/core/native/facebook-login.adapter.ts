/*
 * Wraps the native `FacebookLogin` plug-in as an injectable service, which hands out the session
 * of a login and reads two fields of the guest's profile.
 */
import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface FacebookProfile {
  /**
   * Both fields may be missing in the answer, so callers must handle a profile without an e-mail.
   */
  name?: string;
  email?: string;
}

export interface FacebookSession {
  token: string;
  userId: string;
}

interface FacebookLoginPlugin {
  login(options: { permissions: string[] }): Promise<{ accessToken: FacebookSession | null }>;
  getProfile(options: { fields: string[] }): Promise<FacebookProfile>;
}

const plugin = registerPlugin<FacebookLoginPlugin>('FacebookLogin');

/** The phone's Facebook login. */
@Injectable({ providedIn: 'root' })
export class FacebookLogin {
  /** Opens the login. Returns `null` if the guest closes it. */
  async login(permissions: string[]): Promise<FacebookSession | null> {
    return (await plugin.login({ permissions })).accessToken;
  }

  getProfile(): Promise<FacebookProfile> {
    return plugin.getProfile({ fields: ['name', 'email'] });
  }
}
