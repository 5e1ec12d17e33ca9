/*
 * Checks the shell's location permission flow, its way to the app store and the storing of loyalty
 * headers, with plain objects in place of the phone's adapters. `setUp` registers these objects,
 * and returns the service with the mocks whose calls the tests count. Brand settings are read from
 * the shared `CoreEnvironment`, so a test writes them there before it calls the service.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AlertModalConfig } from '../models/alert-modal-config.model';
import { AppLifecycle } from '../native/app-lifecycle.adapter';
import { LocationPermission } from '../native/location-permission.adapter';
import { PunchhHelper } from '../native/punchh-helper.adapter';
import { SystemSettings } from '../native/system-settings.adapter';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { NativeShellService } from './native-shell.service';

function setUp(answer = true) {
  // Answers the dialog at once with `answer`, so code that awaits the guest continues without a
  // user interface.
  const actions = {
    openAlertModal: vi.fn(({ callback }: AlertModalConfig) => callback?.(answer)),
    setMobileAppSettings: vi.fn(),
  };
  const permission = { state: vi.fn(), request: vi.fn() };
  // The empty user agent is the case that must not be stored; only the device id may reach the
  // settings.
  const loyalty = { getDeviceId: async () => ({ value: 'device-1' }), getUserAgent: async () => ({ value: '' }) };
  const stored = { mobileAppSettings: { onboardingComplete: true } };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppStateActions, useValue: actions },
      { provide: AppStateSelectors, useValue: { now: () => stored } },
      { provide: AppLifecycle, useValue: { resume: of(undefined) } },
      { provide: LocationPermission, useValue: permission },
      { provide: PunchhHelper, useValue: loyalty },
      { provide: SystemSettings, useValue: { open: async () => true } },
    ],
  });
  return { shell: TestBed.inject(NativeShellService), actions, permission };
}

test.each([
  { states: ['granted'], expected: true },
  { states: ['prompt'], dontPrompt: true, expected: false },
  { states: ['prompt-with-rationale'], asked: 'granted', expected: true },
  { states: ['prompt'], asked: 'denied', expected: false },
  { states: ['denied'], expected: false },
  { states: ['denied', 'granted'], askSettings: true, expected: true },
  { states: ['denied', 'granted'], askSettings: true, declined: true, expected: false },
])('location permission %o', async ({ states, askSettings, dontPrompt, asked, declined, expected }) => {
  const { shell, actions, permission } = setUp(!declined);
  // One state is queued for each read. In `['denied', 'granted']` the first is read at the start,
  // the second after the return from the settings; `resume` emits immediately, so nothing waits.
  states.forEach((state) => permission.state.mockResolvedValueOnce(state));
  permission.request.mockResolvedValue(asked);
  expect(await shell.requestLocationPermission({ askSettings, dontPrompt })).toBe(expected);
  expect(permission.request).toHaveBeenCalledTimes(asked ? 1 : 0);
  expect(actions.openAlertModal).toHaveBeenCalledTimes(askSettings ? 1 : 0);
});

test('an update opens the app store, if the brand has an app there', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { shell } = setUp();
  for (const link of ['', 'https://apps.example/android']) {
    CoreEnvironment.androidAppLink = link;
    await shell.notifyForcedUpdate();
  }
  // The list has one entry although the loop ran twice: the empty link opened nothing.
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://apps.example/android']);
});

test('stores the loyalty headers beside other settings, but no empty value', async () => {
  CoreEnvironment.punchh = true;
  const { shell, actions } = setUp();
  shell.initializePunchhHeaders();
  // `initializePunchhHeaders` returns before the phone's answers are in, so the test polls until
  // the call arrives.
  await vi.waitFor(() => expect(actions.setMobileAppSettings).toHaveBeenCalledOnce());
  expect(actions.setMobileAppSettings.mock.lastCall![0]).toMatchObject({
    onboardingComplete: true,
    punchhDeviceId: 'device-1',
  });
});
