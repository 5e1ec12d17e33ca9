import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { PushPlugin, PushToken } from '../native/push.adapter';
import { NullPushProvider } from '../providers/null-push-provider.service';
import { GorvelPushProviders } from '../providers/push-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { NativeShellService } from './native-shell.service';
import { PushNotificationService } from './push-notification.service';

@Injectable()
class Listener extends NullPushProvider {
  readonly heard: unknown[] = [];
  override onPushTokenReceived = (token?: unknown) => (this.heard.push(token), null);
  override onPushNotificationReceived = (notification?: unknown) => (this.heard.push(notification), null);
}

@Injectable()
class Broken extends NullPushProvider {
  override onPushTokenReceived = () => {
    throw new Error('broken');
  };
}

function setUp(providers: (typeof NullPushProvider)[] = [], system = 'ios') {
  Object.assign(CoreEnvironment, { isMobileApp: true, loggerLevels: [] });
  const phone = {
    permission: vi.fn(),
    askPermission: vi.fn(),
    register: vi.fn(async () => undefined),
    clearDelivered: vi.fn(async () => undefined),
    tokens: new Subject<PushToken>(),
    received: new Subject<object>(),
    taps: new Subject<object>(),
    registrationErrors: new Subject<object>(),
  };
  const shell = { askToGoToSettings: vi.fn(async () => true), waitForResume: async () => undefined };
  const setPushTokens = vi.fn();
  const resume = new Subject<void>();
  TestBed.configureTestingModule({
    providers: [
      providers,
      { provide: GorvelPushProviders, useValue: providers },
      { provide: PushPlugin, useValue: phone },
      { provide: NativeShellService, useValue: shell },
      { provide: AppStateActions, useValue: { setPushTokens } },
      { provide: AppLifecycle, useValue: { resume } },
      { provide: Platform, useValue: { is: (name: string) => name === system } },
    ],
  });
  return { push: TestBed.inject(PushNotificationService), phone, shell, setPushTokens, resume };
}

test.each([
  { states: ['granted'], expected: 'granted' },
  { states: ['prompt'], asked: 'granted', expected: 'granted' },
  { states: ['prompt-with-rationale'], asked: 'denied', expected: 'denied' },
  { states: ['denied'], expected: 'denied' },
  { states: ['denied', 'granted'], askSettings: true, expected: 'granted' },
  { states: ['denied', 'granted'], askSettings: true, declined: true, expected: 'denied' },
  { states: ['unheard-of'], expected: undefined },
])('push permission %o', async ({ states, asked, askSettings, declined, expected }) => {
  const { push, phone, shell } = setUp();
  states.forEach((state) => phone.permission.mockResolvedValueOnce(state));
  phone.askPermission.mockResolvedValue(asked);
  shell.askToGoToSettings.mockResolvedValue(!declined);
  expect(await push.requestPushPermissions(askSettings)).toBe(expected);
  expect(phone.askPermission).toHaveBeenCalledTimes(asked ? 1 : 0);
  expect(shell.askToGoToSettings).toHaveBeenCalledTimes(askSettings ? 1 : 0);
  expect(phone.register).not.toHaveBeenCalled();
});

test.each([
  ['ios', { apnToken: 'tk', gcmTokenReadability: false }],
  ['android', { gcmToken: 'tk', fcmToken: 'tk', gcmTokenReadability: true }],
])('registers a brand with providers, and stores and forwards its token on %s', async (system, tokens) => {
  const { phone, setPushTokens, resume } = setUp([Broken, Listener], system);
  await vi.waitFor(() => expect(phone.clearDelivered).toHaveBeenCalledOnce());
  expect(phone.register).toHaveBeenCalledOnce();
  phone.tokens.next({ value: 'tk' });
  phone.received.next({ title: 'Ready' });
  expect(setPushTokens).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(tokens));
  expect(TestBed.inject(Listener).heard).toEqual([{ value: 'tk' }, { title: 'Ready' }]);
  await vi.waitFor(() => {
    resume.next();
    expect(phone.clearDelivered.mock.calls.length).toBeGreaterThan(1);
  });
});
