import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface SavePasswordPlugin {
  promptDialog(options: { username: string; password: string }): Promise<void>;
}

const plugin = registerPlugin<SavePasswordPlugin>('SavePassword');

/** An iPhone's question whether to keep a password. Browsers and Android ask by themselves. */
@Injectable({ providedIn: 'root' })
export class SavePasswordPrompt {
  /** Nobody waits for the answer, nor does it matter. */
  ask(username: string, password: string): void {
    if (Capacitor.getPlatform() === 'ios') plugin.promptDialog({ username, password }).catch(() => undefined);
  }
}
