import { PendingAccountConfirmation } from '../models/credential.model';
import { encryptWithPassphrase } from '../util/passphrase-cipher';
import { passwordOf, pendingConfirmation } from './pending-confirmation';

test('the password stays encrypted until the code is entered', () => {
  const pending = pendingConfirmation('u-1', 'ann@example.com', 'Demo1234!');
  expect(pending).toMatchObject({ userId: 'u-1', email: 'ann@example.com' });
  expect(JSON.stringify(pending)).not.toContain('Demo1234!');
  expect(passwordOf(pending)).toBe('Demo1234!');

  const older = { sub: 's-1', spd: encryptWithPassphrase('Demo1234!', 's-1') };
  expect(passwordOf(new PendingAccountConfirmation(older))).toBe('Demo1234!');
});
