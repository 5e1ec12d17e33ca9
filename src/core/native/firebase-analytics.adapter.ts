import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface FirebaseAnalyticsPlugin {
  /** In a browser, call `initialize` first. */
  setEnabled(options: { enabled: boolean }): Promise<void>;
  /** Only for browsers. The phone app has these options in its native project. */
  initialize(options: Record<string, string>): Promise<void>;
  setUserId(options: { userId: string | null }): Promise<void>;
  logEvent(options: { name: string; params: Record<string, unknown> }): Promise<void>;
}

const plugin = registerPlugin<FirebaseAnalyticsPlugin>('FirebaseAnalytics', {
  web: () => import('./firebase-analytics.web').then((file) => new file.FirebaseAnalyticsWeb()),
});

/** Logs events to Firebase Analytics. Each call may reject. */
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
