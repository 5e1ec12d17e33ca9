import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { Device } from '@capacitor/device';

export interface InstalledApp {
  /** The name under which the store of the phone knows the app. */
  id: string;
  version: string;
  build: string;
}

export interface PhoneModel {
  /** "ios" or "android"; "web" in a browser. */
  platform: string;
  /** As its maker writes it: "iPhone13,4". */
  model: string;
  osVersion: string;
}

/** What the phone tells of itself and of the installed app. Whatever it doesn't tell is undefined. */
@Injectable({ providedIn: 'root' })
export class DeviceInfo {
  /** Stays the same when the app is installed anew, as far as the phone allows. */
  async identifier(): Promise<string | undefined> {
    try {
      return (await Device.getId()).identifier || undefined;
    } catch {
      return undefined;
    }
  }

  /** A browser has no installed app. */
  async installedApp(): Promise<InstalledApp | undefined> {
    if (!Capacitor.isNativePlatform()) return undefined;
    try {
      const { id, version, build } = await App.getInfo();
      return { id, version, build };
    } catch {
      return undefined;
    }
  }

  async phone(): Promise<PhoneModel | undefined> {
    try {
      const { platform, model, osVersion } = await Device.getInfo();
      return { platform, model, osVersion };
    } catch {
      return undefined;
    }
  }
}
