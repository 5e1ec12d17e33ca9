import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface NativeSettingsPlugin {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<{ status: boolean }>;
}

const plugin = registerPlugin<NativeSettingsPlugin>('NativeSettings');

/** The pages as Android names them. An iPhone has one for each app, which holds them all. */
const PAGES = { app: 'application_details', location: 'location', notifications: 'app_notification' };

/** Opens the settings of the phone, which lie outside the app. */
@Injectable({ providedIn: 'root' })
export class SystemSettings {
  /** False when there is no such page or it doesn't open. */
  async open(page: keyof typeof PAGES): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    return plugin.open({ optionAndroid: PAGES[page], optionIOS: 'app' }).then(
      ({ status }) => status,
      () => false,
    );
  }
}
