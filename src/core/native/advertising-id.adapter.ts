import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface AdvertisingInfo {
  /** Identifies the phone to advertisers. */
  id: string;
  /** Whether the guest has opted out of tracking. */
  isAdTrackingLimited: boolean;
}

const plugin = registerPlugin<{ getInfo(): Promise<AdvertisingInfo> }>('AdvertisingId');

/** The phone's advertising identifier. Rejects in a browser, which has none. */
@Injectable({ providedIn: 'root' })
export class AdvertisingId {
  info(): Promise<AdvertisingInfo> {
    return plugin.getInfo();
  }
}
