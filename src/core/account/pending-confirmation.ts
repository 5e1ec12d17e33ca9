import { PendingAccountConfirmation } from '../models/credential.model';
import { CoreEnvironment } from '../settings/core-environment';
import { UnconfirmedAccount } from '../util/identity-failure';
import { decryptWithPassphrase, encryptWithPassphrase } from '../util/passphrase-cipher';

/** What the code prompt needs to finish a sign-up. The password waits in memory alone, and never in clear. */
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

/** What is kept of an account when a refusal says that it still waits for its code. */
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

/** The password in clear, of the older sign-up's record too. */
export function passwordOf({ userId, password, sub, spd }: PendingAccountConfirmation): string | undefined {
  return decryptWithPassphrase(password ?? spd ?? '', userId ?? sub ?? '');
}
