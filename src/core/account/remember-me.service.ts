import { Injectable, inject } from '@angular/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Clock } from '../util/clock.service';
import { decryptWithPassphrase, encryptWithPassphrase } from '../util/passphrase-cipher';

/** Keeps the e-mail address of whoever asked to be remembered on this device, to the end of the month. */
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

  /** What can't be read any more, as that of last month, is forgotten. */
  getRememberMeEmailDecrypted(): string | undefined {
    const { riddleInTheDark } = this.state();
    const text = riddleInTheDark ? decryptWithPassphrase(riddleInTheDark, this.passphrase()) : undefined;
    // Now and then a wrong pass phrase gives a few letters instead of nothing.
    const email = text?.includes('@') ? text : undefined;
    if (riddleInTheDark && !email) this.actions.setRiddleInTheDark(null);
    return email;
  }

  private passphrase(): string {
    return `${CoreEnvironment.apiClientId}${this.clock.getNow().format('MM/YY')}`;
  }
}
