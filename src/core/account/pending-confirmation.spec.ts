import { CoreEnvironment } from '../settings/core-environment';
import { confirmationOf, passwordOf } from './pending-confirmation';

test.each([true, false])(
  'the password stays encrypted until the code is entered (new accounts: %s)',
  (supportsAPIv5) => {
    Object.assign(CoreEnvironment, { supportsAPIv5 });
    const pending = confirmationOf({ sub: 'u-1', email: 'ann@example.com' }, 'Demo1234!');
    expect(JSON.stringify(pending)).toMatch(/u-1.*ann@example.com|ann@example.com.*u-1/);
    expect(JSON.stringify(pending)).not.toContain('Demo1234!');
    expect(passwordOf(pending)).toBe('Demo1234!');
  },
);
