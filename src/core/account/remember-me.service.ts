import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Clock } from '../util/clock.service';
import { decryptWithPassphrase, encryptWithPassphrase } from '../util/passphrase-cipher';

/** Stores the e-mail address until the end of the month, if the guest ticked "remember me". */
@Injectable({ providedIn: 'root' })
export class RememberMeService {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly clock = inject(Clock);

  rememberAndEncryptEmail({
    value: { email, rememberMe },
  }: {
    value: { email?: unknown; rememberMe?: unknown };
  }): void {
    if (rememberMe && email) this.actions.setRiddleInTheDark(encryptWithPassphrase(String(email), this.passphrase()));
  }

  /** Deletes an address that can't be decrypted, such as last month's. */
  getRememberMeEmailDecrypted(): string | undefined {
    const { riddleInTheDark } = this.state();
    const text = riddleInTheDark ? decryptWithPassphrase(riddleInTheDark, this.passphrase()) : undefined;
    // A wrong passphrase sometimes returns random letters instead of `undefined`.
    const email = text?.includes('@') ? text : undefined;
    if (riddleInTheDark && !email) this.actions.setRiddleInTheDark(null);
    return email;
  }

  private passphrase(): string {
    return `${CoreEnvironment.apiClientId}${this.clock.getNow().format('MM/YY')}`;
  }
}
