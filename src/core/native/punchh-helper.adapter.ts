import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface TextAnswer {
  value?: string;
}

interface PunchhHelperPlugin {
  getDeviceId(): Promise<TextAnswer>;
  getUserAgent(): Promise<TextAnswer>;
}

const plugin = registerPlugin<PunchhHelperPlugin>('PunchhHelper');

/** Identifies this phone to the loyalty program. Both values are empty in a browser. */
@Injectable({ providedIn: 'root' })
export class PunchhHelper implements PunchhHelperPlugin {
  async getDeviceId(): Promise<TextAnswer> {
    return Capacitor.isNativePlatform() ? plugin.getDeviceId() : { value: '' };
  }

  async getUserAgent(): Promise<TextAnswer> {
    return Capacitor.isNativePlatform() ? plugin.getUserAgent() : { value: '' };
  }
}
