import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** DARK is light text on a dark background, LIGHT is dark text on a light one. */
export enum StatusBarStyle {
  DARK = 'DARK',
  LIGHT = 'LIGHT',
  DEFAULT = 'DEFAULT',
}

/** The phone's bar with clock and battery. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  async setStyle(style: StatusBarStyle): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { StatusBar: plugin, Style } = await import('@capacitor/status-bar');
    const styles = { DARK: Style.Dark, LIGHT: Style.Light, DEFAULT: Style.Default };
    await plugin.setStyle({ style: styles[style] });
  }
}
