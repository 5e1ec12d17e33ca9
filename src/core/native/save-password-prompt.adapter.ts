import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface SavePasswordPlugin {
  promptDialog(options: { username: string; password: string }): Promise<void>;
}

const plugin = registerPlugin<SavePasswordPlugin>('SavePassword');

/** Asks on an iPhone whether to save a password. Browsers and Android do so by themselves. */
@Injectable({ providedIn: 'root' })
export class SavePasswordPrompt {
  /** The result doesn't matter. */
  ask(username: string, password: string): void {
    if (Capacitor.getPlatform() === 'ios') plugin.promptDialog({ username, password }).catch(() => undefined);
  }
}
