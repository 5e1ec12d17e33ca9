/*
 * Finds out whether a sign-in with Apple is possible here, prepares Apple's script where it is
 * used, and starts the sign-in. `init` comes first: in a browser it loads and configures the
 * script that `webSignIn` needs. The script is shared through `window.AppleID`, while
 * `nativeSignIn` goes through the phone's adapter and doesn't touch it.
 */
import { Injectable, inject } from '@angular/core';
import { AppleCredential, AppleSignIn } from '../../core/native/apple-sign-in.adapter';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { compareVersions } from '../../core/util/compare-versions';
import { Logger } from '../../core/util/logger.service';
import { TemplateService } from '../../core/util/template.service';
import { randomId } from '../../core/util/trace-ids';

interface AppleScript {
  auth: { init(options: object): void; signIn(): Promise<object> };
}

/**
 * This is the window itself under a narrower type, not a copy, so `AppleID` shows up here as soon
 * as the script has set it.
 */
const page = window as { AppleID?: AppleScript };

/** For other brands. Signs in with Apple directly: on an iPhone, or with Apple's script in a browser. */
@Injectable({ providedIn: 'root' })
export class SignInWithAppleService {
  private readonly phone = inject(AppleSignIn);
  private readonly device = inject(DeviceInfo);
  private readonly scripts = inject(TemplateService);
  private readonly logger = new Logger('SignInWithAppleService');
  readonly compareVersions = compareVersions;

  initSIWA(): Promise<boolean> {
    return this.init();
  }

  /** Returns whether this sign-in is available here. */
  async init(): Promise<boolean> {
    // In the app, the answer depends on the device alone and no script is loaded. If the device
    // gives no information, the platform is an empty string and the answer is false.
    if (CoreEnvironment.isMobileApp && !page.AppleID) {
      const { platform = '', osVersion = '' } = (await this.device.phone()) ?? {};
      return platform.toLowerCase() === 'ios' && compareVersions(osVersion, '>=', '13.0.0');
    }
    if (!page.AppleID) await this.scripts.loadScript(CoreEnvironment.siwaJSLibrary ?? '');
    // This also runs when the script was already there, so each such `init` configures it again
    // with a new nonce.
    if (page.AppleID) this.webAppleInit();
    return !!page.AppleID;
  }

  webAppleInit(): void {
    page.AppleID?.auth.init({
      clientId: CoreEnvironment.siwaWebClientId,
      scope: 'name email',
      redirectURI: CoreEnvironment.siwaRedirectURI,
      state: this.gorvelAppleState(),
      nonce: randomId(),
      usePopup: true,
    });
  }

  gorvelAppleState(): string {
    const platform = CoreEnvironment.isMobileApp ? 'ios' : 'web';
    return JSON.stringify({ platform, redirect_uri: CoreEnvironment.siwaRedirectURI });
  }

  async nativeSignIn(): Promise<AppleCredential> {
    try {
      // The `await` matters: without it, a rejection would skip the catch block and not be logged.
      // The failure is then thrown again for the caller to handle.
      return await this.phone.signIn();
    } catch (failure) {
      this.logger.error('The sign-in with Apple has failed', failure);
      throw failure;
    }
  }

  async webSignIn(): Promise<object> {
    if (!page.AppleID) throw new Error('Apple could not be reached.');
    return page.AppleID.auth.signIn();
  }
}
