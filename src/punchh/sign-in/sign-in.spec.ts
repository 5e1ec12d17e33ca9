/*
 * Checks the phone side of both sign-ins, with the native adapters replaced by fakes. Each test
 * sets `isMobileApp` on the shared settings object, which the test setup restores before the next
 * test.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { FacebookLogin, FacebookProfile } from '../../core/native/facebook-login.adapter';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { FacebookSignInService } from './facebook-sign-in.service';
import { SignInWithAppleService } from './sign-in-with-apple.service';

// The first row covers two things: the platform's case is ignored, and '13.0' satisfies a minimum
// of '13.0.0'. Android fails in spite of its higher version number, because the platform has to
// match too.
test.each([
  ['iOS', '13.0', true],
  ['ios', '12.4.9', false],
  ['android', '15', false],
])('a phone with %s %s can sign in with Apple: %s', async (platform, osVersion, expected) => {
  CoreEnvironment.isMobileApp = true;
  const phone = async () => ({ platform, osVersion });
  TestBed.configureTestingModule({ providers: [{ provide: DeviceInfo, useValue: { phone } }] });
  expect(await TestBed.inject(SignInWithAppleService).init()).toBe(expected);
});

// The double space must not produce an empty name part, and the middle name is dropped. A profile
// without a name gives nulls.
test.each<[FacebookProfile, (string | null)[]]>([
  [{ name: 'Ann Marie  Lee' }, ['Ann', 'Lee']],
  [{}, [null, null]],
])('the phone signs in with Facebook: %o', async (profile, [firstName, lastName]) => {
  CoreEnvironment.isMobileApp = true;
  const login = vi.fn(async () => ({ token: 't', userId: '7' }));
  const useValue = { login, getProfile: async () => profile };
  TestBed.configureTestingModule({ providers: [{ provide: FacebookLogin, useValue }] });
  const user = await TestBed.inject(FacebookSignInService).handleLogin();
  expect(user).toMatchObject({ provider: 'FACEBOOK', id: '7', authToken: 't', firstName, lastName });
  expect(login).toHaveBeenCalledWith(['public_profile', 'email']);
});
