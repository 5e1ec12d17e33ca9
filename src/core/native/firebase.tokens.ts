import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { CoreEnvironment } from '../settings/core-environment';
import { PhoneRemoteConfig, RemoteConfigReader } from './remote-config.adapter';
import { WebRemoteConfig } from './remote-config.web';

/** Who reads the remote values. The phone app carries its key in its own project; a browser without one reads nothing. */
export const FirebaseRemoteConfig = new InjectionToken<RemoteConfigReader | null>('firebase-remote-config-app', {
  providedIn: 'root',
  factory: () => {
    if (Capacitor.isNativePlatform()) return new PhoneRemoteConfig();
    return CoreEnvironment.firebaseInitOptions?.['apiKey'] ? new WebRemoteConfig() : null;
  },
});
