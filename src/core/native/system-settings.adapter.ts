import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface NativeSettingsPlugin {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<{ status: boolean }>;
}

const plugin = registerPlugin<NativeSettingsPlugin>('NativeSettings');

/** Android's names of the pages. An iPhone has one page for all settings of an app. */
const PAGES = { app: 'application_details', location: 'location', notifications: 'app_notification' };

/** Opens the phone's own settings. */
@Injectable({ providedIn: 'root' })
export class SystemSettings {
  /** Returns `false` if the page doesn't exist or doesn't open. */
  async open(page: keyof typeof PAGES): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    return plugin.open({ optionAndroid: PAGES[page], optionIOS: 'app' }).then(
      ({ status }) => status,
      () => false,
    );
  }
}
