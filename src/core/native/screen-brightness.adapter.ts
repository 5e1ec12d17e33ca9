/*
 * Reads and sets the screen's brightness through a native plug-in. Nothing here remembers the
 * earlier value, so a caller who wants to restore it must `read` it before calling `set`.
 */
import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface ScreenBrightnessPlugin {
  getBrightness(): Promise<{ brightness: number }>;
  setBrightness(options: { brightness: number }): Promise<void>;
}

const plugin = registerPlugin<ScreenBrightnessPlugin>('ScreenBrightness');

/** The brightness of the phone's screen, from 0 to 1. Never rejects; `undefined` if unknown. */
@Injectable({ providedIn: 'root' })
export class ScreenBrightness {
  async read(): Promise<number | undefined> {
    if (!Capacitor.isNativePlatform()) return undefined;
    return plugin.getBrightness().then(
      ({ brightness }) => brightness,
      () => undefined,
    );
  }

  async set(brightness: number): Promise<void> {
    // A failure is dropped, so the caller can't tell it from success.
    if (Capacitor.isNativePlatform()) await plugin.setBrightness({ brightness }).catch(() => undefined);
  }
}
