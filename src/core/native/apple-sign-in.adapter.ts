import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

/** The result on an iPhone. Apple sends name and e-mail address only at the first sign-in. */
export interface AppleCredential {
  identityToken: string;
  authorizationCode: string;
  email?: string;
  fullName?: { givenName?: string; familyName?: string };
}

interface SignInWithApplePlugin {
  signin(options: { requestedScopes: number[] }): Promise<AppleCredential>;
}

const plugin = registerPlugin<SignInWithApplePlugin>('SignInWithApple');
const NAME = 0;
const EMAIL = 1;

/** Sign in with Apple on an iPhone. */
@Injectable({ providedIn: 'root' })
export class AppleSignIn {
  signIn(): Promise<AppleCredential> {
    return plugin.signin({ requestedScopes: [NAME, EMAIL] });
  }
}
