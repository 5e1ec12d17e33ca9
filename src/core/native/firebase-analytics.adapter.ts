import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface FirebaseAnalyticsPlugin {
  /** A browser must be initialised first. */
  setEnabled(options: { enabled: boolean }): Promise<void>;
  /** For browsers. The phone app carries its options in its own project. */
  initialize(options: Record<string, string>): Promise<void>;
  setUserId(options: { userId: string | null }): Promise<void>;
  logEvent(options: { name: string; params: Record<string, unknown> }): Promise<void>;
}

const plugin = registerPlugin<FirebaseAnalyticsPlugin>('FirebaseAnalytics', {
  web: () => import('./firebase-analytics.web').then((file) => new file.FirebaseAnalyticsWeb()),
});

/** Counts what happens in the app. Each call fails where the service is not there. */
@Injectable({ providedIn: 'root' })
export class FirebaseAnalytics {
  enable(): Promise<void> {
    return plugin.setEnabled({ enabled: true });
  }

  initialize(options: Record<string, string>): Promise<void> {
    return plugin.initialize(options);
  }

  setUser(userId: string | null): Promise<void> {
    return plugin.setUserId({ userId });
  }

  log(name: string, params: Record<string, unknown>): Promise<void> {
    return plugin.logEvent({ name, params });
  }
}
