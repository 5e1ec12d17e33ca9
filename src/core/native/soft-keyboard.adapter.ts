import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';
import { NEVER, merge } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** The phone's on-screen keyboard. Never emits in a browser. */
@Injectable({ providedIn: 'root' })
export class SoftKeyboard {
  private readonly zone = inject(NgZone);

  /** Emits `true` before the keyboard opens, and `false` before it closes. */
  readonly open = Capacitor.isNativePlatform()
    ? merge(
        pluginEvents<boolean>(this.zone, (emit) => Keyboard.addListener('keyboardWillShow', () => emit(true))),
        pluginEvents<boolean>(this.zone, (emit) => Keyboard.addListener('keyboardWillHide', () => emit(false))),
      )
    : NEVER;

  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) await Keyboard.hide().catch(() => undefined);
  }
}
