import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';
import { NEVER, merge } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** The phone's own keyboard. A browser doesn't tell of it. */
@Injectable({ providedIn: 'root' })
export class SoftKeyboard {
  private readonly zone = inject(NgZone);

  /** True as it is about to show, false as it is about to hide. */
  readonly open = Capacitor.isNativePlatform()
    ? merge(
        pluginEvents<boolean>(this.zone, (tell) => Keyboard.addListener('keyboardWillShow', () => tell(true))),
        pluginEvents<boolean>(this.zone, (tell) => Keyboard.addListener('keyboardWillHide', () => tell(false))),
      )
    : NEVER;

  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) await Keyboard.hide().catch(() => undefined);
  }
}
