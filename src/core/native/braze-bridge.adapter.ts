import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface BrazeBridgePlugin {
  echo<T>(value: T): Promise<T>;
  initIt(options: object): Promise<{ results: object[] }>;
  /** The value is JSON text. */
  sendJSON(message: { key: string; value: string }): Promise<{ value: string }>;
}

/** The messages to the phone app's native code, by key. */
interface Messages {
  login: { userId: string };
  afReady: { user: 1 };
}

const plugin = registerPlugin<BrazeBridgePlugin>('BrazeBridgePlugin', {
  web: () => import('./braze-bridge.web').then((file) => new file.BrazeBridgeWeb()),
});

/** Sends messages to the phone app's native code. In a browser they are only logged. */
@Injectable({ providedIn: 'root' })
export class BrazeBridge {
  async send<Key extends keyof Messages>(key: Key, value: Messages[Key]): Promise<void> {
    await plugin.sendJSON({ key, value: JSON.stringify(value) });
  }
}
