import { Injectable, NgZone, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';
import { Observable } from 'rxjs';

/** The phone's own keyboard. A browser doesn't tell of it. */
@Injectable({ providedIn: 'root' })
export class SoftKeyboard {
  private readonly zone = inject(NgZone);

  /** True as it is about to show, false as it is about to hide. */
  readonly open = new Observable<boolean>((subscriber) => {
    if (!Capacitor.isNativePlatform()) return undefined;
    const tell = (open: boolean) => () => this.zone.run(() => subscriber.next(open));
    const listeners = [
      Keyboard.addListener('keyboardWillShow', tell(true)),
      Keyboard.addListener('keyboardWillHide', tell(false)),
    ];
    return () => listeners.forEach((listener) => void listener.then((handle) => handle.remove()));
  });

  async hide(): Promise<void> {
    if (Capacitor.isNativePlatform()) await Keyboard.hide().catch(() => undefined);
  }
}
