import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface FacebookProfile {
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

/** The phone's own login at Facebook. */
@Injectable({ providedIn: 'root' })
export class FacebookLogin {
  /** Answers with nothing when the person has closed it. */
  async login(permissions: string[]): Promise<FacebookSession | null> {
    return (await plugin.login({ permissions })).accessToken;
  }

  getProfile(): Promise<FacebookProfile> {
    return plugin.getProfile({ fields: ['name', 'email'] });
  }
}
