import { Injectable } from '@angular/core';
import { PushProvider } from './push-provider';

/** For brands that send no push messages. */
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
