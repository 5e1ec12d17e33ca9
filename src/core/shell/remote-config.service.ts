import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { DeviceInfo } from '../native/device-info.adapter';
import { FirebaseRemoteConfig } from '../native/firebase.tokens';
import { CoreEnvironment } from '../settings/core-environment';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { Logger } from '../util/logger.service';
import { NativeShellService } from './native-shell.service';

/** Milliseconds between two fetches outside production; there the library's own interval holds. */
const TEST_INTERVAL = 10_000;

/** Reads the remote values once at each start: the oldest version that may run, new terms, where the loyalty program is on. */
@Injectable({ providedIn: 'root' })
export class RemoteConfigService {
  private readonly nativeShell = inject(NativeShellService);
  private readonly localActions = inject(LocalAppStateActions);
  private readonly platform = inject(Platform);
  private readonly translate = inject(TranslateService);
  private readonly appActions = inject(AppStateActions);
  private readonly device = inject(DeviceInfo);
  private readonly remote = inject(FirebaseRemoteConfig);
  private readonly logger = new Logger('RemoteConfigService');

  /** Terms accepted before this instant must be accepted again; milliseconds since 1970 as text, empty until read. */
  termsDate = '';

  /** Fails when the values cannot be fetched. */
  async init(): Promise<void> {
    if (!CoreEnvironment.firebaseInitOptions || !this.remote) return;
    await this.remote.fetch(CoreEnvironment.production ? undefined : TEST_INTERVAL);
    this.fetchTermsAcceptance();
    // Nobody waits for these two.
    void this.checkForcedUpdate();
    void this.checkOptionalUpdate();
    this.fetchLoyaltyProgramInfo();
  }

  async checkForcedUpdate(): Promise<void> {
    if (!CoreEnvironment.requireForcedUpdate || !(await this.isOlderThan(CoreEnvironment.firebaseUpdateKey))) return;
    this.notifyForcedUpdate();
    this.nativeShell.updateRequired = true;
  }

  async checkOptionalUpdate(): Promise<void> {
    if (await this.isOlderThan(CoreEnvironment.firebaseOptionalUpdateKey)) this.notifyForcedUpdate(true);
  }

  notifyForcedUpdate(isOptional = false): void {
    const text = (part: string) =>
      this.translate.instant(`Alert_Action.${isOptional ? 'optional' : 'forced'}_update.${part}`) as string;
    this.appActions.openAlertModalWith(
      text('title'),
      text('description'),
      text('buttonLabel'),
      undefined,
      undefined,
      isOptional,
      false,
      (confirmed) => confirmed === true && this.nativeShell.openStore(),
    );
  }

  fetchTermsAcceptance(): void {
    this.termsDate = this.remote?.text('updated_terms_date') ?? '';
  }

  /** A value that is missing or damaged leaves the stored zip codes in force. */
  fetchLoyaltyProgramInfo(): void {
    const ownKey = CoreEnvironment.isMobileApp && CoreEnvironment.production && this.platform.is('ios');
    const key = `enable_loyalty_program${ownKey ? `_ios_${CoreEnvironment.envName}` : ''}`;
    try {
      const { allow_all: all, qualifying_zip_codes: list } = JSON.parse(this.remote?.text(key) ?? '');
      if (all !== true && !Array.isArray(list)) throw new Error('It has no list of zip codes.');
      this.localActions.setQualifyingZips(all === true ? null : list);
    } catch (error) {
      this.logger.error(`The remote value "${key}" cannot be read.`, error);
    }
  }

  /** Screens that redeem in the restaurant ask; it is on everywhere. */
  async isInStoreLoyaltyEnabled(): Promise<boolean> {
    return true;
  }

  private async isOlderThan(key?: string): Promise<boolean> {
    if (!CoreEnvironment.isMobileApp || !key) return false;
    const wanted = this.remote?.text(key);
    const installed = await this.device.installedApp();
    return !!wanted && !!installed && this.nativeShell.compareVersions(installed.version, '<', wanted);
  }
}
