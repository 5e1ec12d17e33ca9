import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface AdvertisingInfo {
  /** By which advertisers know the phone. */
  id: string;
  /** The owner does not want to be followed. */
  isAdTrackingLimited: boolean;
}

const plugin = registerPlugin<{ getInfo(): Promise<AdvertisingInfo> }>('AdvertisingId');

/** The phone's advertising identifier. A browser has none and refuses the question. */
@Injectable({ providedIn: 'root' })
export class AdvertisingId {
  info(): Promise<AdvertisingInfo> {
    return plugin.getInfo();
  }
}
