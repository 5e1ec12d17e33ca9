/*
 * Checks SocialSignIn with a faked platform request and a faked browser launcher, so no page
 * opens. What an attempt leaves behind is read from the local state and the sign-in marker.
 */
import { TestBed } from '@angular/core/testing';
import { facadeWith, offline } from '../../core/facade/facade-fixture';
import { FederationProvider } from '../../core/models/federation-provider';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors.service';
import { takeSignInMarker } from '../../core/util/sign-in-marker';
import { Environment } from '../settings/environment';
import { CustomNativeShellService } from './custom-native-shell.service';
import { SocialSignIn } from './social-sign-in.service';

/**
 * Takes the behaviour of the platform request: a function that answers, or a failure. The
 * providers are registered first, because TestBed refuses that after the first injection.
 */
function setUp(getOrCreateFromSocial: unknown) {
  const launchBrowser = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: CustomNativeShellService, useValue: { launchBrowser } }] });
  facadeWith({ getOrCreateFromSocial });
  return { social: TestBed.inject(SocialSignIn), launchBrowser, local: TestBed.inject(LocalAppStateSelectors).now };
}

test('a sign-up with Apple opens its page, and prepares the return', async () => {
  const asked = vi.fn(() => ({ redirectUri: 'https://id.example/signin' }));
  const { social, launchBrowser, local } = setUp(asked);
  await social.start(FederationProvider.SignInWithApple, { signingUp: true });
  // The request calls the provider "Apple", while the state keeps "SignInWithApple", the kind that
  // `startAgain` needs.
  expect(asked).toHaveBeenCalledWith(
    { provider: 'Apple', redirectUri: Environment.cognitoCallbackRedirectUri },
    undefined,
  );
  expect(launchBrowser).toHaveBeenCalledWith('https://id.example/signin', true);
  expect(local()).toMatchObject({ signingUpWithSSO: true, federatedProvider: 'SignInWithApple' });
  expect(takeSignInMarker()).toBe(true);
});

test('a sign-up that fails to start stores nothing', async () => {
  const { social, launchBrowser, local } = setUp(offline());
  await expect(social.start(FederationProvider.Google, { signingUp: true })).rejects.toBeDefined();
  expect(launchBrowser).not.toHaveBeenCalled();
  // `begin` stores both values before its request, so this holds only because its catch block
  // calls `endAttempt`.
  expect(local()).toMatchObject({ signingUpWithSSO: false, federatedProvider: null });
  expect(takeSignInMarker()).toBe(false);
});

test('repeats a sign-in automatically, but only once', async () => {
  const { social, launchBrowser } = setUp(() => ({ redirectUri: 'https://id.example/signin' }));
  await social.start(FederationProvider.Google);
  expect(await social.startAgain()).toBe(true);
  // The first restart has left a flag in localStorage, so this one returns before opening a page.
  // The two launches are `start` and the first restart.
  expect(await social.startAgain()).toBe(false);
  expect(launchBrowser).toHaveBeenCalledTimes(2);
  // A start by the guest removes the flag, which permits one more automatic restart.
  await social.start(FederationProvider.Google);
  expect(await social.startAgain()).toBe(true);
});
