import { registerPlugin } from '@capacitor/core';

/** Values that the brand changes without a new build. */
export interface RemoteConfigReader {
  /** Gets the newest values; one fetched less than `minimumInterval` milliseconds ago will do, else what is the default. */
  fetch(minimumInterval?: number): Promise<void>;
  /** The value after a fetch, empty when the brand has not set it. */
  text(key: string): string;
}

interface FirebaseRemoteConfigPlugin {
  fetchConfig(options: { minimumFetchIntervalInSeconds?: number }): Promise<void>;
  activate(): Promise<void>;
  getAll(): Promise<{ values: Record<string, { value: string } | undefined> }>;
}

const plugin = registerPlugin<FirebaseRemoteConfigPlugin>('FirebaseRemoteConfig');

/** The phone's own client, which keeps the values between launches. */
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
