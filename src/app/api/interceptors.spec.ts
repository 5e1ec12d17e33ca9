import { HTTP_INTERCEPTORS, HttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { State } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { ApiCdnInterceptor } from '../../core/api/api-cdn.interceptor';
import { ApiHeadersInterceptor } from '../../core/api/api-headers.interceptor';
import { CloudflareChallengeInterceptor } from '../../core/api/cloudflare-challenge.interceptor';
import { CloudflareManagedChallengeInterceptor } from '../../core/api/cloudflare-managed-challenge.interceptor';
import { CognitoAuthInterceptor } from '../../core/api/cognito-auth.interceptor';
import { IdpInterceptor } from '../../core/api/idp.interceptor';
import { KountInterceptor } from '../../core/api/kount.interceptor';
import { NativeHttpInterceptor } from '../../core/api/native-http.interceptor';
import { PerimeterXInterceptor } from '../../core/api/perimeter-x.interceptor';
import { PlatformHeaderInterceptor } from '../../core/api/platform-header.interceptor';
import { PlatformTimeInterceptor } from '../../core/api/platform-time.interceptor';
import { PunchhAuthInterceptor } from '../../core/api/punchh-auth.interceptor';
import { PunchhDeviceHeadersInterceptor } from '../../core/api/punchh-device-headers.interceptor';
import { WithCredentialsInterceptor } from '../../core/api/with-credentials.interceptor';
import { GorvelCoreModule } from '../../core/core.module';
import { OAuthToken } from '../../core/models/auth-token.model';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { NativeHttp } from '../../core/native/native-http.adapter';
import { Settings } from '../../core/settings/settings';
import { Environment, changeSettings } from '../settings/environment';
import { EarlyResponseInterceptor } from './early-response.interceptor';
import { AppCacheInterceptor } from './app-cache.interceptor';
import { OUTER_INTERCEPTORS } from './interceptors';
import { PunchhCognitoHeadersInterceptor } from './punchh-cognito-headers.interceptor';

const API = 'https://platform.example/api';
const WEB: Settings = { apiBaseUrl: API, apiClientId: 'mapleys', supportsAPIv5: true, punchh: true, cognito: true };
const PHONE: Settings = { ...WEB, ssoProvider: 'COGNITO', isMobileApp: true, enableNativeHTTP: true };

const IDS = ['x-gvapi-trace-id', 'x-gvapi-session-id'];
const OWN = ['authorization', 'clientid', 'content-type', 'gorvel-platform', ...IDS];
const LOYALTY = ['punchh-app-device-id', 'punchh-user-agent'];

/** Sends a request through all interceptors, and returns its headers. */
async function headersOf(settings: Settings, method: string, url: string): Promise<Record<string, string>> {
  for (const key of Object.keys(Environment)) delete Environment[key as never];
  changeSettings(settings);
  const send = vi.fn().mockResolvedValue({ status: 200, data: '', headers: {}, url });
  const authenticationOauth = new OAuthToken({ token: 'hers', expiresAt: Date.now() + 600_000 });
  const appState = {
    authenticationOauth,
    kountSessionId: 'k1',
    selectedLocation: { extref: '7' },
    mobileAppSettings: { punchhDeviceId: 'd1', punchhUserAgent: 'phone' },
  };
  const { providers = [] } = GorvelCoreModule.forRoot({ environment: settings, httpInterceptors: OUTER_INTERCEPTORS });
  TestBed.configureTestingModule({
    providers: [
      providers,
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: State, useValue: { value: { appState } } },
      { provide: NativeHttp, useValue: { send } },
      {
        provide: DeviceInfo,
        useValue: { identifier: async () => 'phone-1', installedApp: async () => ({ version: '2.1' }) },
      },
    ],
  });
  TestBed.inject(HttpClient)
    .request(method, url, { headers: { 'ui-cache-key': 'x' } })
    .subscribe();
  const sent = await vi.waitFor((): Record<string, string> => {
    const [call] = TestBed.inject(HttpTestingController).match(url);
    if (!call) return send.mock.lastCall![0].headers;
    return Object.fromEntries(call.request.headers.keys().map((name) => [name, call.request.headers.get(name) ?? '']));
  });
  return Object.fromEntries(Object.entries(sent).map(([name, value]) => [name.toLowerCase(), value]));
}

test.each<[string, Settings, string, string, string[]]>([
  ['web, platform', WEB, 'GET', `${API}/stores`, OWN],
  ['web, another host', WEB, 'GET', 'https://maps.example/profiles', ['gorvel-platform']],
  [
    'web, card submit',
    { ...WEB, kount: true },
    'POST',
    `${API}/pci/submit/1`,
    [...OWN, 'kountsessionid', 'restaurantextref'],
  ],
  [
    'kiosk behind the content network',
    { ...WEB, isKiosk: true, enableApiCdn: true },
    'GET',
    `${API}/stores`,
    [...OWN, 'x-gorvel-api'],
  ],
  ['phone, platform', PHONE, 'GET', `${API}/stores`, [...OWN, 'x-app-version']],
  ['phone, loyalty', PHONE, 'GET', `${API}/punchh/rewards`, [...OWN, 'x-app-version', ...LOYALTY]],
  ['phone, another host', PHONE, 'GET', 'https://maps.example/', ['gorvel-platform']],
])('headers of %s', async (_, settings, method, url, names) => {
  const headers = await headersOf(settings, method, url);
  expect(Object.keys(headers).sort()).toEqual([...names].sort());
  if (names.includes('authorization')) expect(headers['authorization']).toBe('Bearer hers');
});

test('a request passes each of the seventeen interceptors once, first the platform’s token, last the phone’s client', () => {
  const { providers = [] } = GorvelCoreModule.forRoot({ environment: WEB, httpInterceptors: OUTER_INTERCEPTORS });
  const state = { provide: State, useValue: {} };
  TestBed.configureTestingModule({ providers: [providers, provideTranslateService(), state] });
  expect(TestBed.inject(HTTP_INTERCEPTORS).map(({ constructor }) => constructor)).toEqual([
    IdpInterceptor,
    AppCacheInterceptor,
    CognitoAuthInterceptor,
    PunchhAuthInterceptor,
    KountInterceptor,
    PunchhDeviceHeadersInterceptor,
    PunchhCognitoHeadersInterceptor,
    EarlyResponseInterceptor,
    ApiHeadersInterceptor,
    PerimeterXInterceptor,
    PlatformHeaderInterceptor,
    ApiCdnInterceptor,
    WithCredentialsInterceptor,
    PlatformTimeInterceptor,
    CloudflareChallengeInterceptor,
    CloudflareManagedChallengeInterceptor,
    NativeHttpInterceptor,
  ]);
});

test('a deletion keeps the platform’s token although the interceptor of the older identity service runs later', async () => {
  expect((await headersOf(PHONE, 'DELETE', `${API}/olo/users/faves/1`))['authorization']).toBe('Bearer hers');
});

test('a phone’s trace id is derived from its identifier and stored', async () => {
  const trace = async () => (await headersOf(PHONE, 'GET', `${API}/stores`))['x-gvapi-trace-id'];
  const id = await trace();
  expect(id).toBe('cGhvbmUt-MQ');
  expect(localStorage.getItem('gv_trace_id')).toBe(id);
  expect(sessionStorage.getItem('gv_trace_id')).toBe(id);
});
