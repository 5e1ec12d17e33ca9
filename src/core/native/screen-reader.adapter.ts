import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { ScreenReader as plugin } from '@capacitor/screen-reader';
import { NEVER } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** The phone's screen reader. Always off in a browser, which doesn't reveal it. */
@Injectable({ providedIn: 'root' })
export class ScreenReader {
  private readonly zone = inject(NgZone);

  /** Emits when the screen reader is switched on or off. */
  readonly changes = Capacitor.isNativePlatform()
    ? pluginEvents<boolean>(this.zone, (emit) => plugin.addListener('stateChange', ({ value }) => emit(value)))
    : NEVER;

  async isEnabled(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    return plugin.isEnabled().then(
      ({ value }) => value,
      () => false,
    );
  }

  async speak(text: string): Promise<void> {
    if (Capacitor.isNativePlatform()) await plugin.speak({ value: text }).catch(() => undefined);
  }
}
