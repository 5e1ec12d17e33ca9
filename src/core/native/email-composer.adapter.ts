import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface EmailComposerPlugin {
  hasAccount(): Promise<{ hasAccount: boolean }>;
  open(message: { to: string[]; subject: string }): Promise<void>;
}

const plugin = registerPlugin<EmailComposerPlugin>('EmailComposer');

/** Opens a new e-mail in the phone's mail app, if it has one. */
@Injectable({ providedIn: 'root' })
export class EmailComposer {
  /** Returns `false` if the phone can't write e-mails, and always in a browser. */
  async write(to: string, subject: string): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    try {
      const { hasAccount } = await plugin.hasAccount();
      if (hasAccount) await plugin.open({ to: [to], subject });
      return hasAccount;
    } catch {
      return false;
    }
  }
}
