/*
 * Takes the device's token, messages and actions and drops them, keeping no state; `null` tells
 * callers that there is nothing to use.
 */
import { Injectable } from '@angular/core';
import { PushProvider } from './push-provider';

/** The default push provider, which does nothing. */
@Injectable()
export class NullPushProvider implements PushProvider {
  initProvider() {
    return null;
  }

  onPushTokenReceived() {
    return null;
  }

  getProvider() {
    return null;
  }

  onPushNotificationReceived() {
    return null;
  }

  pushNotificationActionPerformed() {
    return null;
  }
}
