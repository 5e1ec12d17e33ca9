import { registerPlugin } from '@capacitor/core';

/** Values that the brand changes without a new build. */
export interface RemoteConfigReader {
  /**
   * Loads the newest values. Reuses those loaded less than `minimumInterval` ms ago; by default the service's interval.
   */
  fetch(minimumInterval?: number): Promise<void>;
  /** The value after a fetch; empty if not set. */
  text(key: string): string;
}

interface FirebaseRemoteConfigPlugin {
  fetchConfig(options: { minimumFetchIntervalInSeconds?: number }): Promise<void>;
  activate(): Promise<void>;
  getAll(): Promise<{ values: Record<string, { value: string } | undefined> }>;
}

const plugin = registerPlugin<FirebaseRemoteConfigPlugin>('FirebaseRemoteConfig');

/** Reads the values with the phone's Firebase plug-in. */
export class PhoneRemoteConfig implements RemoteConfigReader {
  private values: Record<string, { value: string } | undefined> = {};

  async fetch(minimumInterval?: number): Promise<void> {
    await plugin.fetchConfig(
      minimumInterval === undefined ? {} : { minimumFetchIntervalInSeconds: minimumInterval / 1000 },
    );
    await plugin.activate();
    this.values = (await plugin.getAll()).values;
  }

  text(key: string): string {
    return this.values[key]?.value ?? '';
  }
}
