import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../facade/app-state-actions.service';
import { guestWithAlerts } from '../facade/facade-fixture';
import { DeviceInfo } from '../native/device-info.adapter';
import { FirebaseRemoteConfig } from '../native/firebase.tokens';
import { CoreEnvironment } from '../settings/core-environment';
import { Settings } from '../settings/settings';
import { LocalAppStateActions } from '../state/local-app-state-actions.service';
import { compareVersions } from '../util/compare-versions';
import { NativeShellService } from './native-shell.service';
import { RemoteConfigService } from './remote-config.service';

const ON_PHONE: Settings = {
  production: true,
  envName: 'prod',
  isMobileApp: true,
  requireForcedUpdate: true,
  firebaseUpdateKey: 'forced',
  firebaseOptionalUpdateKey: 'optional',
  firebaseInitOptions: {},
  loggerLevels: [],
};

function setUp(values: Record<string, string>, settings: Settings = {}, installed = '5.2') {
  Object.assign(CoreEnvironment, ON_PHONE, settings);
  const reader = { fetch: vi.fn(async () => undefined), text: (key: string) => values[key] ?? '' };
  const shell = { compareVersions, openStore: vi.fn(), updateRequired: false };
  const guest = guestWithAlerts();
  const setQualifyingZips = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: FirebaseRemoteConfig, useValue: reader },
      { provide: NativeShellService, useValue: shell },
      { provide: AppStateActions, useValue: guest },
      { provide: LocalAppStateActions, useValue: { setQualifyingZips } },
      { provide: DeviceInfo, useValue: { installedApp: async () => ({ version: installed }) } },
      { provide: Platform, useValue: { is: (name: string) => name === 'ios' } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  const service = TestBed.inject(RemoteConfigService);
  const dialogs = () => guest.alerts().map(({ title }) => title?.split('.')[1]);
  return { service, reader, shell, setQualifyingZips, dialogs, answer: guest.answer };
}

test.each<[string, Record<string, string>, Settings, string[]]>([
  ['5.2', { forced: '5.2.1' }, {}, ['forced_update']],
  ['5.10.0', { forced: '5.9.3' }, {}, []],
  ['5.2', { forced: '5.2', optional: '' }, {}, []],
  ['5.2', { forced: '6', optional: '6' }, {}, ['forced_update', 'optional_update']],
  ['5.2', { forced: '6', optional: '6' }, { requireForcedUpdate: false }, ['optional_update']],
  ['5.2', { forced: '6', optional: '6' }, { isMobileApp: false }, []],
])('version %s with the remote values %o', async (installed, values, settings, expected) => {
  const { service, shell, dialogs } = setUp(values, settings, installed);
  await service.init();
  await new Promise((resolve) => setTimeout(resolve));
  expect(dialogs()).toEqual(expected);
  expect(shell.updateRequired).toBe(expected.includes('forced_update'));
});

test('opens the app store only after a tap on the dialog’s button', async () => {
  const { service, shell, answer } = setUp({});
  for (const confirmed of [false, true]) {
    const closed = service.notifyForcedUpdate(true);
    answer(confirmed);
    await closed;
    expect(shell.openStore).toHaveBeenCalledTimes(confirmed ? 1 : 0);
  }
});

const IOS_KEY = 'enable_loyalty_program_ios_prod';
test.each([
  ['everywhere', { [IOS_KEY]: '{"allow_all":true,"qualifying_zip_codes":["45402"]}' }, [[null]]],
  ['some places', { [IOS_KEY]: '{"allow_all":false,"qualifying_zip_codes":["45402"]}' }, [[['45402']]]],
  ['not set', {}, []],
  ['no list', { [IOS_KEY]: '{"qualifying_zip_codes":"45402"}' }, []],
  ['no JSON', { [IOS_KEY]: '{' }, []],
])(
  'loyalty program %s: reads the terms, and replaces the zip codes only by a valid value',
  async (_, values, calls) => {
    const { service, setQualifyingZips } = setUp({ ...values, updated_terms_date: '1735689600000' });
    await service.init();
    expect(setQualifyingZips.mock.calls).toEqual(calls);
    expect(service.termsDate).toBe('1735689600000');
  },
);

test('reads nothing without Firebase, and rejects after a failed fetch', async () => {
  const { service, reader } = setUp({ updated_terms_date: '1' }, { firebaseInitOptions: null });
  const dates: string[] = [];
  service.termsDates.subscribe((date) => dates.push(date));
  await service.init();
  expect(reader.fetch).not.toHaveBeenCalled();
  expect(dates).toEqual(['']);

  CoreEnvironment.firebaseInitOptions = {};
  reader.fetch.mockRejectedValue(new Error('offline'));
  await expect(service.init()).rejects.toThrow('offline');
  expect(dates).toEqual(['']);
});
