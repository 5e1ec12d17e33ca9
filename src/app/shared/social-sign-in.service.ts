import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { FederationProvider } from '../../core/models/federation-provider';
import { SignInAnswer } from '../../core/providers/sso-provider';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { setSignInMarker, takeSignInMarker } from '../../core/util/sign-in-marker';
import { Environment } from '../settings/environment';
import { CustomNativeShellService } from './custom-native-shell.service';

interface SocialWishes {
  signingUp?: boolean;
  /** Where the guest comes back to, when not to the usual page. */
  redirectUri?: string;
}

/** Signing in or up with an account at Facebook, Google or Apple: the guest goes to a page of theirs and comes back. */
@Injectable({ providedIn: 'root' })
export class SocialSignIn {
  private readonly actions = inject(AppStateActions);
  private readonly local = inject(LocalAppStateActions);
  private readonly shell = inject(CustomNativeShellService);

  /** Fails when that page can't be asked for; then all is as before. */
  async start(kind: FederationProvider, { signingUp = false, redirectUri }: SocialWishes = {}): Promise<void> {
    this.local.setSigningUpWithSSO(signingUp);
    this.local.setFederatedProvider(kind);
    const request = {
      provider: kind === FederationProvider.SignInWithApple ? 'Apple' : kind,
      redirectUri: redirectUri ?? Environment.cognitoCallbackRedirectUri,
    };
    try {
      const answer = (await this.actions.getOrCreateFromSocial(request)) as SignInAnswer;
      if (!answer.redirectUri) throw new Error('There is no page to sign in at.');
      setSignInMarker();
      this.shell.launchBrowser(answer.redirectUri, true);
    } catch (failure) {
      this.forget();
      throw failure;
    }
  }

  /** For whoever signs in or up in another way after all, or was refused: nothing of the attempt may colour what comes next. */
  forget(): void {
    this.local.setSigningUpWithSSO(false);
    this.local.setFederatedProvider(null);
    takeSignInMarker();
  }
}
