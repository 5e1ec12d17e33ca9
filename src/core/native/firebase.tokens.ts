import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { CoreEnvironment } from '../settings/core-environment';
import { PhoneRemoteConfig, RemoteConfigReader } from './remote-config.adapter';
import { WebRemoteConfig } from './remote-config.web';

/**
 * Reads the remote configuration; `null` in a browser without an API key. The phone app has the key in its native
 * project.
 */
export const FirebaseRemoteConfig = new InjectionToken<RemoteConfigReader | null>('firebase-remote-config-app', {
  providedIn: 'root',
  factory: () => {
    if (Capacitor.isNativePlatform()) return new PhoneRemoteConfig();
    return CoreEnvironment.firebaseInitOptions?.['apiKey'] ? new WebRemoteConfig() : null;
  },
});
