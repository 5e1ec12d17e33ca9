import { TestBed } from '@angular/core/testing';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CognitoIDP } from '../identity/cognito-idp.service';
import { CoreEnvironment } from '../settings/core-environment';
import { AccountConfirmation } from './account-confirmation.service';
import { confirmationOf } from './pending-confirmation';

test.each([
  [async () => ({ authtoken: 'a-1' }), { isSignedIn: true }],
  [() => Promise.reject('No session'), { isSignedIn: false, failure: 'No session' }],
])('the older account system confirms the code, and then signs in', async (signIn, outcome) => {
  Object.assign(CoreEnvironment, { supportsAPIv5: false, cognitoRedirectUri: 'https://app' });
  const confirmWithCognito = vi.fn(async () => ({ code: 'c-2' }));
  const authenticateWithCognitoAuthCode = vi.fn(signIn);
  TestBed.configureTestingModule({
    providers: [
      { provide: CognitoIDP, useValue: { confirmWithCognito, authenticateWithCognitoAuthCode } },
      { provide: AppStateActions, useValue: { signInWith: (request: () => unknown) => request() } },
    ],
  });
  const account = { sub: 's-1', email: 'ann@example.com', deliveryMedium: 'SMS', codeDestination: '+1***0100' };
  const pending = confirmationOf(account, 'Demo1234!');
  expect(await TestBed.inject(AccountConfirmation).confirm(pending, '123456')).toEqual(outcome);
  expect(confirmWithCognito).toHaveBeenCalledWith({
    redirect_uri: 'https://app',
    deliveryMedium: 'SMS',
    codeDestination: '+1***0100',
    code: '123456',
    sub: 's-1',
    email: 'ann@example.com',
    password: 'Demo1234!',
  });
  expect(authenticateWithCognitoAuthCode).toHaveBeenCalledWith('c-2');
});
