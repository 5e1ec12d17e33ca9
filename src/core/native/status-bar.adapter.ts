import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** How the phone's status bar writes: DARK is light text for a dark ground, LIGHT dark text for a light one. */
export enum StatusBarStyle {
  DARK = 'DARK',
  LIGHT = 'LIGHT',
  DEFAULT = 'DEFAULT',
}

/** The strip with clock and battery above the phone app. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  async setStyle(style: StatusBarStyle): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { StatusBar: plugin, Style } = await import('@capacitor/status-bar');
    const styles = { DARK: Style.Dark, LIGHT: Style.Light, DEFAULT: Style.Default };
    await plugin.setStyle({ style: styles[style] });
  }
}
