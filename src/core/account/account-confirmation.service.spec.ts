import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../facade/facade-fixture';
import { CognitoIDP } from '../identity/cognito-idp.service';
import { AccountConfirmation } from './account-confirmation.service';
import { confirmationOf } from './pending-confirmation';

const account = { sub: 's-1', email: 'ann@example.com', deliveryMedium: 'SMS', codeDestination: '+1***0100' };

test.each([
  [async () => member(), true],
  [() => Promise.reject('No session'), false],
])('the older account system confirms the code, and then signs in', async (signIn, isSignedIn) => {
  const confirmWithCognito = vi.fn(async () => ({ code: 'c-2' }));
  const authenticateWithCognitoAuthCode = vi.fn(signIn);
  TestBed.overrideProvider(CognitoIDP, { useValue: { confirmWithCognito, authenticateWithCognitoAuthCode } });
  facadeWith({ getUser: member() }, { supportsAPIv5: false, cognitoRedirectUri: 'https://app' });
  const pending = confirmationOf(account, 'Demo1234!');
  expect(await TestBed.inject(AccountConfirmation).confirm(pending, '123456')).toMatchObject({ isSignedIn });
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

test('signs in if the account is confirmed already, because the browser has sent the code twice', async () => {
  const error = { error: 'User cannot be confirmed. Current status is CONFIRMED' };
  const login = vi.fn<(credentials: object) => unknown>(() => member());
  const { now } = facadeWith({ verifyUser: new HttpErrorResponse({ status: 400, error }), login });
  const pending = confirmationOf(account, 'Demo1234!');
  expect(await TestBed.inject(AccountConfirmation).confirm(pending, '123456')).toEqual({ isSignedIn: true });
  expect(login.mock.calls[0][0]).toMatchObject({ login: 'ann@example.com', password: 'Demo1234!' });
  expect(now().authentication).toMatchObject({ email: 'ann@example.com' });
});
