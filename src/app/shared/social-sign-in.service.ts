import { Injectable, Injector, inject } from '@angular/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { FederationProvider } from '../../core/models/federation-provider';
import { SignInAnswer } from '../../core/providers/sso-provider';
import { OnDemand } from '../../core/shell/on-demand.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { storeText } from '../../core/util/browser-storage';
import { setSignInMarker, takeSignInMarker } from '../../core/util/sign-in-marker';
import { Environment } from '../settings/environment';
import { CustomNativeShellService } from './custom-native-shell.service';

/** Storage key, set when a sign-in is restarted automatically. */
const RESTARTED = 'gorvel-social-sign-in-again';

interface SignInOptions {
  signingUp?: boolean;
  /** The URL to which the guest returns, if it isn't the usual page. */
  redirectUri?: string;
}

/** Signs in or up with Facebook, Google or Apple. The guest opens the service's page, and then returns. */
@Injectable({ providedIn: 'root' })
export class SocialSignIn {
  private readonly actions = inject(AppStateActions);
  private readonly local = inject(LocalAppStateActions);
  private readonly localState = inject(LocalAppStateSelectors).now;
  private readonly shell = inject(CustomNativeShellService);
  private readonly injector = inject(Injector);
  private readonly onDemand = inject(OnDemand);

  /** With version 5 of the platform, rejects if the service's page can't be opened. */
  start(kind: FederationProvider, wishes: SignInOptions = {}): Promise<void> {
    localStorage.removeItem(RESTARTED);
    return this.begin(kind, wishes);
  }

  /** Restarts the sign-in of a guest who has returned without a session. Returns `false` if that was already tried. */
  async startAgain(): Promise<boolean> {
    const { federatedProvider: kind, signingUpWithSSO: signingUp } = this.localState();
    if (!kind) throw new Error('There is no sign-in to begin again.');
    if (localStorage.getItem(RESTARTED)) return false;
    storeText(localStorage, RESTARTED, 'yes');
    await this.begin(kind, { signingUp: !!signingUp });
    return true;
  }

  /** Deletes the data of an attempt, so that it doesn't affect another kind of sign-in. */
  endAttempt(): void {
    this.local.setSigningUpWithSSO(false);
    this.local.setFederatedProvider(null);
    localStorage.removeItem(RESTARTED);
    takeSignInMarker();
  }

  private async begin(kind: FederationProvider, { signingUp = false, redirectUri }: SignInOptions): Promise<void> {
    this.local.setSigningUpWithSSO(signingUp);
    this.local.setFederatedProvider(kind);
    if (!Environment.supportsAPIv5) return this.startBeforeV5(kind, redirectUri);
    const request = {
      provider: kind === FederationProvider.SignInWithApple ? 'Apple' : kind,
      redirectUri: redirectUri ?? Environment.cognitoCallbackRedirectUri,
    };
    try {
      const answer = (await this.actions.getOrCreateFromSocial(request)) as SignInAnswer;
      if (!answer.redirectUri) throw new Error('There is no page to sign in at.');
      setSignInMarker(answer.redirectUri);
      this.shell.launchBrowser(answer.redirectUri, true);
    } catch (failure) {
      this.endAttempt();
      throw failure;
    }
  }

  /** For platforms before version 5. Shows failures itself. */
  private async startBeforeV5(kind: FederationProvider, redirectUri?: string): Promise<void> {
    const { CognitoService } = await this.onDemand.fetch(() => import('../../core/account/cognito.service'));
    await this.injector.get(CognitoService).cognitoFederatedSignIn(kind, redirectUri);
  }
}
