import { PendingAccountConfirmation } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { UnconfirmedAccount } from '../util/identity-failure';
import { decryptWithPassphrase, encryptWithPassphrase } from '../util/passphrase-cipher';

/**
 * Returns the data that is needed to finish a sign-up with the confirmation code. The password is encrypted, and only
 * in memory.
 */
export function pendingConfirmation(
  userId: string,
  email: string,
  password: string,
  confirmationCodeDeliveryMedium = 'EMAIL',
): PendingAccountConfirmation {
  return new PendingAccountConfirmation({
    confirmationCodeDeliveryMedium,
    userId,
    email,
    password: encryptWithPassphrase(password, userId),
  });
}

/** Like `pendingConfirmation`, for an account that the platform reports as unconfirmed. */
export function confirmationOf(account: UnconfirmedAccount, password: string): PendingAccountConfirmation {
  const { sub, email, deliveryMedium, codeDestination } = account;
  if (CoreEnvironment.supportsAPIv5) return pendingConfirmation(sub, email, password, deliveryMedium);
  return new PendingAccountConfirmation({
    confirmationCodeDeliveryMedium: deliveryMedium,
    confirmationCodeDestination: codeDestination,
    sub,
    username: email,
    spd: encryptWithPassphrase(password, sub),
  });
}

/** Decrypts the password, also in a record of the older sign-up. */
export function passwordOf({ userId, password, sub, spd }: PendingAccountConfirmation): string | undefined {
  return decryptWithPassphrase(password ?? spd ?? '', userId ?? sub ?? '');
}
