import { InjectionToken, Type } from '@angular/core';

/** A service that receives the device's push token and messages. */
export interface PushProvider {
  initProvider(): unknown;
  onPushTokenReceived(token: unknown): unknown;
  getProvider(): unknown;
  onPushNotificationReceived(notification: unknown): unknown;
  pushNotificationActionPerformed(action: unknown): unknown;
}

/** Classes, not instances: the phone's push service creates them when it starts. */
export const GorvelPushProviders = new InjectionToken<Type<PushProvider>[]>('GorvelPushProviders');
