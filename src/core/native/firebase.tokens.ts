import { InjectionToken } from '@angular/core';

/** Values that the brand changes without a new build. */
export interface RemoteConfigReader {
  /** Gets the newest values; one fetched less than `minimumInterval` milliseconds ago will do, else what is the default. */
  fetch(minimumInterval?: number): Promise<void>;
  /** The value after a fetch, empty when the brand has not set it. */
  text(key: string): string;
}

/**
 * A deployment with `firebaseInitOptions` binds a reader that loads its library when it first fetches. Without one nothing
 * is read.
 */
export const FirebaseRemoteConfig = new InjectionToken<RemoteConfigReader | null>('firebase-remote-config-app', {
  providedIn: 'root',
  factory: () => null,
});
