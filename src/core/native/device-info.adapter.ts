import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { Device } from '@capacitor/device';

export interface InstalledApp {
  /** The bundle id on an iPhone, the package name on Android. */
  id: string;
  version: string;
  build: string;
}

export interface PhoneModel {
  /** "ios" or "android"; "web" in a browser. */
  platform: string;
  /** For example "iPhone13,4". */
  model: string;
  osVersion: string;
}

/** Data about the phone and the installed app; `undefined` if unknown. */
@Injectable({ providedIn: 'root' })
export class DeviceInfo {
  /** May change after a new installation. */
  async identifier(): Promise<string | undefined> {
    try {
      return (await Device.getId()).identifier || undefined;
    } catch {
      return undefined;
    }
  }

  /** `undefined` in a browser. */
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
