import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { LocationPermission } from '../native/location-permission.adapter';
import { NativeAlerts } from '../native/native-alerts.adapter';
import { PunchhHelper } from '../native/punchh-helper.adapter';
import { SystemSettings } from '../native/system-settings.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { NativeShellService } from './native-shell.service';

function setUp(answer = true) {
  const phone = {
    openAlertModal: vi.fn(({ callback }: AlertModalConfig) => callback?.(answer)),
    closeAlertModal: vi.fn(),
    confirmAlert: vi.fn(),
    setMobileAppSettings: vi.fn(),
    create: vi.fn(),
    state: vi.fn(),
    request: vi.fn(),
    open: vi.fn(async () => true),
    getDeviceId: vi.fn(async () => ({ value: 'device-1' })),
    getUserAgent: vi.fn(async () => ({ value: '' })),
    now: () => ({ mobileAppSettings: { onboardingComplete: true } }),
    pause: of(),
    resume: of(undefined),
  };
  const replaced = [
    AppStateActions,
    AppStateSelectors,
    AppLifecycle,
    LocationPermission,
    NativeAlerts,
    PunchhHelper,
    SystemSettings,
  ];
  const providers = replaced.map((provide) => ({ provide, useValue: phone }));
  TestBed.configureTestingModule({ providers: [provideTranslateService(), providers] });
  return { shell: TestBed.inject(NativeShellService), phone };
}

test.each([
  ['confirm', false, true],
  ['cancel', false, false],
  ['backdrop', false, false],
  ['confirm', true, false],
  ['cancel', true, true],
  ['backdrop', true, false],
])('an alert closed by "%s" (buttons swapped: %s) answers %s', async (role, cancelTriggersCallback, expected) => {
  const { shell, phone } = setUp();
  phone.create.mockResolvedValue({ present: async () => undefined, onDidDismiss: async () => ({ role }) });
  const callback = vi.fn();
  await shell.constructIonAlert(
    new AlertModalConfig({ description: ['One', 'Two'], callback, cancelTriggersCallback }),
  );
  expect(phone.create.mock.lastCall![0].message).toBe('One');
  expect(callback).toHaveBeenCalledExactlyOnceWith(expected);
  expect(phone.confirmAlert).toHaveBeenCalledTimes(expected ? 1 : 0);
  expect(phone.closeAlertModal).toHaveBeenCalledOnce();
});

test('an alert whose code is missing is told by the browser, is answered too, and makes room for the next', async () => {
  const { shell, phone } = setUp();
  phone.create.mockRejectedValue(new Error('No alerts here'));
  const told = vi.spyOn(window, 'alert').mockReturnValue();
  const callback = vi.fn();
  expect(await shell.constructIonAlert(new AlertModalConfig({ description: ['Offline'], callback }))).toBeNull();
  expect(told).toHaveBeenCalledExactlyOnceWith('Offline');
  expect(callback).toHaveBeenCalledExactlyOnceWith(false);
  expect(phone.closeAlertModal).toHaveBeenCalledOnce();
});

test.each([
  { states: ['granted'], expected: true },
  { states: ['prompt'], dontPrompt: true, expected: false },
  { states: ['prompt-with-rationale'], asked: 'granted', expected: true },
  { states: ['prompt'], asked: 'denied', expected: false },
  { states: ['denied'], expected: false },
  { states: ['denied', 'granted'], askSettings: true, expected: true },
  { states: ['denied', 'granted'], askSettings: true, declined: true, expected: false },
])('location permission %o', async ({ states, askSettings, dontPrompt, asked, declined, expected }) => {
  const { shell, phone } = setUp(!declined);
  states.forEach((state) => phone.state.mockResolvedValueOnce(state));
  phone.request.mockResolvedValue(asked);
  expect(await shell.requestLocationPermission(askSettings, dontPrompt)).toBe(expected);
  expect(phone.request).toHaveBeenCalledTimes(asked ? 1 : 0);
  expect(phone.openAlertModal).toHaveBeenCalledTimes(askSettings ? 1 : 0);
});

test('an update leads to the store, where the brand is in one', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { shell } = setUp();
  for (const link of ['', 'https://apps.example/android']) {
    CoreEnvironment.androidAppLink = link;
    await shell.notifyForcedUpdate();
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://apps.example/android']);
});

test('the loyalty headers keep what else is stored, and an empty answer stores nothing', async () => {
  CoreEnvironment.punchh = true;
  const { shell, phone } = setUp();
  shell.initializePunchhHeaders();
  await vi.waitFor(() => expect(phone.setMobileAppSettings).toHaveBeenCalledOnce());
  expect(phone.setMobileAppSettings.mock.lastCall![0]).toMatchObject({
    onboardingComplete: true,
    punchhDeviceId: 'device-1',
  });
});
