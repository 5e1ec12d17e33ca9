import { PendingAccountConfirmation } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { UnconfirmedAccount } from '../util/identity-failure';
import { decryptWithPassphrase, encryptWithPassphrase } from '../util/passphrase-cipher';

/**
 * Returns the data that is needed to finish a sign-up with the confirmation code. The password is encrypted, and only
 * in memory.
 */
export function confirmationOf(account: UnconfirmedAccount, password: string): PendingAccountConfirmation {
  const { sub, email, deliveryMedium, codeDestination } = account;
  const encrypted = encryptWithPassphrase(password, sub);
  if (CoreEnvironment.supportsAPIv5) {
    const confirmationCodeDeliveryMedium = deliveryMedium ?? 'EMAIL';
    return new PendingAccountConfirmation({ confirmationCodeDeliveryMedium, userId: sub, email, password: encrypted });
  }
  return new PendingAccountConfirmation({
    confirmationCodeDeliveryMedium: deliveryMedium,
    confirmationCodeDestination: codeDestination,
    sub,
    username: email,
    spd: encrypted,
  });
}

/** Decrypts the password, also in a record of the older sign-up. */
export function passwordOf({ userId, password, sub, spd }: PendingAccountConfirmation): string | undefined {
  return decryptWithPassphrase(password ?? spd ?? '', userId ?? sub ?? '');
}
