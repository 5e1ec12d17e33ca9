/*
 * Connects the app to the phone's push plug-in. Questions about the permission go through `ask`,
 * which also answers where the plug-in is missing, while `register` and `clearDelivered` call the
 * plug-in directly. The outcome of a registration arrives as an event, so subscribe to `tokens`
 * and `registrationErrors` before calling `register`.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor, PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { PushPermissionState } from './device';
import { pluginEvents } from './plugin-events';

export interface PushToken {
  value: string;
}

interface PermissionAnswer {
  receive: PushPermissionState;
}

interface PushNotificationsPlugin {
  addListener<Data>(event: string, listener: (data: Data) => void): Promise<PluginListenerHandle>;
  checkPermissions(): Promise<PermissionAnswer>;
  requestPermissions(): Promise<PermissionAnswer>;
  register(): Promise<void>;
  removeAllDeliveredNotifications(): Promise<void>;
}

const plugin = registerPlugin<PushNotificationsPlugin>('PushNotifications');

/** Push messages of the phone. Elsewhere the permission is always denied. */
@Injectable({ providedIn: 'root' })
export class PushPlugin {
  private readonly isAvailable = Capacitor.isPluginAvailable('PushNotifications');
  private readonly zone = inject(NgZone);

  /**
   * `eventsOf` reads `zone` at once, so these fields must stay below it. The plug-in gets a
   * listener only when someone subscribes, and each subscription adds its own.
   */
  readonly tokens = this.eventsOf<PushToken>('registration');
  readonly registrationErrors = this.eventsOf<object>('registrationError');
  readonly received = this.eventsOf<object>('pushNotificationReceived');
  readonly taps = this.eventsOf<object>('pushNotificationActionPerformed');

  permission(): Promise<PushPermissionState> {
    return this.ask(() => plugin.checkPermissions());
  }

  askPermission(): Promise<PushPermissionState> {
    return this.ask(() => plugin.requestPermissions());
  }

  /** `tokens` emits the token later, or `registrationErrors` the failure. */
  register(): Promise<void> {
    return plugin.register();
  }

  clearDelivered(): Promise<void> {
    return plugin.removeAllDeliveredNotifications();
  }

  private async ask(question: () => Promise<PermissionAnswer>): Promise<PushPermissionState> {
    // The question comes as a function so that the plug-in isn't called where it is missing,
    // because that call would reject.
    return this.isAvailable ? (await question()).receive : PushPermissionState.denied;
  }

  private eventsOf<T>(event: string) {
    return pluginEvents<T>(this.zone, (emit) => plugin.addListener(event, emit));
  }
}
