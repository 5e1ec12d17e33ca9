import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PhoneRemoteConfig, RemoteConfigReader } from './remote-config.adapter';

/**
 * Who reads the remote values. A browser has no reader of its own: a deployment that wants them on the web binds one here that
 * loads its library when it first fetches.
 */
export const FirebaseRemoteConfig = new InjectionToken<RemoteConfigReader | null>('firebase-remote-config-app', {
  providedIn: 'root',
  factory: () => (Capacitor.isNativePlatform() ? new PhoneRemoteConfig() : null),
});
