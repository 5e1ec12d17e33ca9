import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { ReplaySubject } from 'rxjs';
import { DeviceInfo } from '../native/device-info.adapter';
import { FirebaseRemoteConfig } from '../native/firebase.tokens';
import { CoreEnvironment } from '../settings/core-environment';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { Logger } from '../util/logger.service';
import { NativeShellService } from './native-shell.service';
import { updateDialog } from './update-dialog';

/** The shortest interval of fetches in milliseconds. In production, the library's own interval applies. */
const TEST_INTERVAL = 10_000;

/**
 * Reads the remote settings at each start: the oldest supported version, new terms, and where the loyalty program is
 * available.
 */
@Injectable({ providedIn: 'root' })
export class RemoteConfigService {
  private readonly nativeShell = inject(NativeShellService);
  private readonly localActions = inject(LocalAppStateActions);
  private readonly platform = inject(Platform);
  private readonly askForUpdate = updateDialog();
  private readonly device = inject(DeviceInfo);
  private readonly remote = inject(FirebaseRemoteConfig);
  private readonly logger = new Logger('RemoteConfigService');

  /** Terms accepted before this time must be accepted again. Milliseconds since 1970 as text; empty if unknown. */
  termsDate = '';
  /** Emits `termsDate` after the values are loaded. If that fails, emits nothing. */
  readonly termsDates = new ReplaySubject<string>(1);

  /** Rejects if the values can't be loaded. */
  async init(): Promise<void> {
    if (!CoreEnvironment.firebaseInitOptions || !this.remote) return this.termsDates.next('');
    await this.remote.fetch(CoreEnvironment.production ? undefined : TEST_INTERVAL);
    this.fetchTermsAcceptance();
    // Both version checks run in the background.
    void this.checkForcedUpdate();
    void this.checkOptionalUpdate();
    this.fetchLoyaltyProgramInfo();
  }

  async checkForcedUpdate(): Promise<void> {
    if (!CoreEnvironment.requireForcedUpdate || !(await this.isOlderThan(CoreEnvironment.firebaseUpdateKey))) return;
    void this.notifyForcedUpdate();
    this.nativeShell.updateRequired = true;
  }

  async checkOptionalUpdate(): Promise<void> {
    if (await this.isOlderThan(CoreEnvironment.firebaseOptionalUpdateKey)) void this.notifyForcedUpdate(true);
  }

  async notifyForcedUpdate(isOptional = false): Promise<void> {
    const kind = isOptional ? 'optional_update' : 'forced_update';
    if (await this.askForUpdate(kind, { hasCloseButton: isOptional })) this.nativeShell.openStore();
  }

  fetchTermsAcceptance(): void {
    this.termsDate = this.remote?.text('updated_terms_date') ?? '';
    this.termsDates.next(this.termsDate);
  }

  /** Keeps the stored zip codes if the value is missing or invalid. */
  fetchLoyaltyProgramInfo(): void {
    const ownKey = CoreEnvironment.isMobileApp && CoreEnvironment.production && this.platform.is('ios');
    const key = `enable_loyalty_program${ownKey ? `_ios_${CoreEnvironment.envName}` : ''}`;
    try {
      const { allow_all: all, qualifying_zip_codes: list } = JSON.parse(this.remote?.text(key) ?? '');
      if (all !== true && !Array.isArray(list)) throw new Error('It has no list of zip codes.');
      this.localActions.setQualifyingZips(all === true ? null : list);
    } catch (failure) {
      this.logger.error(`The remote value "${key}" could not be read`, failure);
    }
  }

  /** Whether restaurants accept the member's code. Currently all do. */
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
