/*
 * Drives the service through fakes: the tests push links and campaign data into subjects, and then
 * look at which page the router was asked to open. Each test has to await `initAppsFlyer` first,
 * because the service subscribes there and a `Subject` drops what comes earlier. The settings are
 * global, so `setUp` sets them anew for each test.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { AppsFlyerOptions, AppsFlyerSdk, Attribution, Conversion, DeepLink } from '../../core/native/appsflyer.adapter';
import { BrazeBridge } from '../../core/native/braze-bridge.adapter';
import { Settings } from '../../core/settings/settings';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { changeSettings } from '../settings/environment';
import { AppsflyerService } from './appsflyer.service';

/**
 * Each id is different, so a test can tell which entry was chosen. "mapleys" has no entry of its
 * own and therefore gets the default one.
 */
const KEYS: Settings = {
  production: true,
  apiClientId: 'mapleys',
  appsFlyerDevKey: 'key',
  brazeWebApiKey: 'key',
  appsFlyerAppIds: { bexwood: { ios: '1' }, default: { ios: '2', android: 'app' }, development: { ios: '3' } },
};

/**
 * By default a guest on an iPhone whose first page is already open, so links are followed without
 * waiting.
 */
function setUp({ settings = {}, system = 'ios', authentication = null as object | null } = {}) {
  changeSettings({ ...KEYS, ...settings });
  const phone = {
    links: new Subject<DeepLink>(),
    conversions: new Subject<Conversion>(),
    attributions: new Subject<Attribution>(),
    readLinksOfPushMessages: vi.fn(async () => undefined),
    start: vi.fn<(options: AppsFlyerOptions) => Promise<void>>(async () => undefined),
  };
  const events = new Subject<object>();
  const router = { navigated: true, events, navigateByUrl: vi.fn(async () => true) };
  const send = vi.fn(async () => undefined);
  TestBed.configureTestingModule({
    providers: [
      { provide: AppsFlyerSdk, useValue: phone },
      { provide: Router, useValue: router },
      { provide: BrazeBridge, useValue: { send } },
      { provide: AppStateSelectors, useValue: { now: () => ({ authentication }) } },
      { provide: Platform, useValue: { is: (name: string) => name === system } },
    ],
  });
  // Without an argument this is a link that was found but names no page.
  const found = (deep_link_value?: string) => phone.links.next({ status: 'FOUND', deepLink: { deep_link_value } });
  return { service: TestBed.inject(AppsflyerService), phone, router, events, send, found };
}

// The third column is the member. An empty object is enough to count as signed in, so "signup"
// then leads to the start page.
test.each([
  ['/rewards', '/rewards'],
  ['rewards/history', '/rewards/history'],
  ['order', '/order/my-bag'],
  ['recent', '/order/recent'],
  ['signup', '/account/signup'],
  ['signup', '/', {}],
])('a link to "%s" opens %s', async (value, page, authentication: object | null = null) => {
  const { service, router, found } = setUp({ authentication });
  await service.initAppsFlyer();
  found(value);
  // No waiting is needed: once a page has been opened, the way from the link to the router has no
  // asynchronous step.
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith(page);
});

test('a link opens after the first page, which would replace it', async () => {
  const { service, router, events, found } = setUp();
  // Can be changed after `setUp`, because it is read only when a link is followed.
  router.navigated = false;
  await service.initAppsFlyer();
  found('menu');
  expect(router.navigateByUrl).not.toHaveBeenCalled();
  events.next(new NavigationEnd(1, '/', '/'));
  // The navigation continues after a promise, so the call comes slightly later than the event.
  await vi.waitFor(() => expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/menu'));
});

test('the link of an installation opens only at the first start, unless another link was opened before', async () => {
  const { service, phone, router, found } = setUp();
  await service.initAppsFlyer();
  const install = { af_status: 'Non-organic', is_first_launch: true, deep_link_value: 'menu' };
  const report = (data: Conversion['data']) =>
    phone.conversions.next({ callbackName: 'onConversionDataSuccess', data });
  // This report and the next each miss one of the two conditions, the first launch and the
  // non-organic installation.
  report({ ...install, is_first_launch: false });
  report({ ...install, af_status: 'Organic' });
  // A link without a page doesn't count as opened, so it mustn't block the link of the
  // installation below.
  found(undefined);
  expect(router.navigateByUrl).not.toHaveBeenCalled();
  report(install);
  // The same data again is ignored, because the first report has already opened a page.
  report(install);
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/menu');
});

// The last column says whether the trial options are on, which depends on `production` alone. The
// trial id for Android is built from the client id, the one for iOS comes from the "development"
// entry.
test.each([
  [{}, 'ios', '2', false],
  [{}, 'android', 'app', false],
  [{ apiClientId: 'bexwood' }, 'ios', '1', false],
  [{ production: false }, 'ios', '3', true],
  [{ production: false }, 'android', 'com.qzworks.mapleys.development', true],
])('with %o on %s, the id of the app is %s', async (settings: Settings, system, appID, isTrial) => {
  const { service, phone } = setUp({ settings, system });
  await service.initAppsFlyer();
  const trial = { isDebug: isTrial, useReceiptValidationSandbox: isTrial, useUninstallSandbox: isTrial };
  expect(phone.start).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ appID, ...trial }));
});

test('notifies the messaging code even after a failed start, and does nothing without keys', async () => {
  const { service, phone, send } = setUp();
  // The failure is caught and logged, so the message to the phone's code still follows.
  phone.start.mockRejectedValue(new Error('offline'));
  await service.initAppsFlyer();
  expect(send).toHaveBeenCalledExactlyOnceWith('afReady', { user: 1 });

  // The keys are read anew at each call, so the same service can be tried without them. Both
  // counts must stay at the 1 of the first run.
  changeSettings({ appsFlyerDevKey: '', brazeWebApiKey: '' });
  await service.initAppsFlyer();
  expect([phone.start.mock.calls.length, send.mock.calls.length]).toEqual([1, 1]);
});
