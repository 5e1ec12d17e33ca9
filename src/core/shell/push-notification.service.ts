import { Injectable, Injector, OnDestroy, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { PushTokens } from '../models/device-settings.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { PushPermissionState } from '../native/device';
import { PushPlugin, PushToken } from '../native/push.adapter';
import { GorvelPushProviders, PushProvider } from '../providers/push-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { NativeShellService } from './native-shell.service';

/** Asks for permission for push messages, and passes them to the brand's providers. */
@Injectable({ providedIn: 'root' })
export class PushNotificationService implements OnDestroy {
  private readonly push = inject(PushPlugin);
  private readonly actions = inject(AppStateActions);
  private readonly nativeShell = inject(NativeShellService);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly platform = inject(Platform);
  private readonly injector = inject(Injector);
  private readonly classes = inject(GorvelPushProviders, { optional: true }) ?? [];
  private readonly subs = new Subscription();
  private readonly logger = new Logger('PushNotificationService');
  private providers?: PushProvider[];

  constructor() {
    if (CoreEnvironment.isMobileApp && this.classes.length) void this.init();
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  async init(): Promise<void> {
    if (this.providers) return;
    this.providers = this.classes.map((provider) => this.injector.get(provider));
    this.callProviders((provider) => provider.initProvider());
    this.listen();
    try {
      await this.push.register();
      await this.push.clearDelivered();
    } catch (failure) {
      this.logger.error('The phone could not be registered for push messages', failure);
    }
    this.subs.add(this.lifecycle.resume.subscribe(() => this.push.clearDelivered().catch(() => undefined)));
  }

  /** In the state `denied`, the phone no longer asks. Then `askSettings` offers the phone's settings. */
  async requestPushPermissions(askSettings = false): Promise<PushPermissionState | undefined> {
    const state = await this.push.permission();
    switch (state) {
      case 'granted':
        return state;
      case 'denied':
        if (!askSettings || !(await this.nativeShell.askToGoToSettings('notification', true))) return state;
        await this.nativeShell.waitForResume();
        return this.push.permission();
      case 'prompt':
      case 'prompt-with-rationale':
        return this.push.askPermission();
      default:
        return undefined;
    }
  }

  async getPushPermissionStatus(): Promise<PushPermissionState> {
    const state = await this.push.permission();
    this.logger.log('Push messages are', state);
    return state;
  }

  /** Stores the phone's token, which later sign-ins send to the platform. */
  onPushTokenReceived(token: PushToken): void {
    const { value } = token;
    const isIos = this.platform.is('ios');
    const names = isIos ? { apnToken: value } : { gcmToken: value, fcmToken: value };
    this.actions.setPushTokens(new PushTokens({ ...names, gcmTokenReadability: !isIos }));
    this.callProviders((provider) => provider.onPushTokenReceived(token));
  }

  onPushNotificationReceived(notification: object): void {
    this.callProviders((provider) => provider.onPushNotificationReceived(notification));
  }

  private listen(): void {
    this.subs.add(this.push.tokens.subscribe((token) => this.onPushTokenReceived(token)));
    this.subs.add(this.push.received.subscribe((notification) => this.onPushNotificationReceived(notification)));
    this.subs.add(
      this.push.taps.subscribe((tap) =>
        this.callProviders((provider) => provider.pushNotificationActionPerformed(tap)),
      ),
    );
    this.subs.add(this.push.registrationErrors.subscribe((error) => this.showRegistrationError(error)));
  }

  private showRegistrationError(error: object): void {
    if (CoreEnvironment.production) return;
    const text = '(this message will not be shown in production) Error on registration: ';
    window.alert(text + JSON.stringify(error));
  }

  /** A failure of one provider doesn't affect the others. */
  private callProviders(call: (provider: PushProvider) => unknown): void {
    for (const provider of this.providers ?? []) {
      (async () => call(provider))().catch((failure) => this.logger.error('A push provider failed', failure));
    }
  }
}
