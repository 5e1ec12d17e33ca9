import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { OloOrderingService } from '../../core/api/olo-ordering.service';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { FreshStartService } from '../../core/shell/fresh-start';
import { screenOf } from '../../core/util/screen-fixture';
import { API_TIERS } from '../settings/api-tiers';
import { Environment, changeSettings } from '../settings/environment';
import { DebugViewComponent } from '../shell/debug-view.component';
import { NonProductionGuard } from './non-production.guard';

test.each([
  ['prod', false],
  ['preprod-2', false],
  ['staging', true],
  ['local', true],
])('a deployment named %s opens the developer pages: %s', (envName, open) => {
  Environment.envName = envName;
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  expect(TestBed.inject(NonProductionGuard).canActivate()).toBe(open);
  expect(navigate.mock.calls.map(([path]) => path)).toEqual(open ? [] : [['/not-found']]);
});

describe('debug view', () => {
  const first = Environment.apiBaseUrl;
  const tiers = structuredClone(API_TIERS);
  afterEach(() => Object.assign(API_TIERS, tiers));

  async function open(isMobileApp: boolean) {
    API_TIERS.staging = { apiBaseUrl: 'https://staging.test/api', mobileApiBaseUrl: 'https://staging-phone.test/api' };
    API_TIERS.prod = { apiBaseUrl: 'https://prod.test/api', mobileApiBaseUrl: 'https://prod-phone.test/api' };
    changeSettings({ isMobileApp, apiBaseUrl: 'https://prod.test/api' });
    const installedApp = async () => ({ version: '4.2.0', build: '1187' });
    const begun = new Subject<void>();
    TestBed.configureTestingModule({
      providers: [
        { provide: DeviceInfo, useValue: { installedApp } },
        { provide: FreshStartService, useValue: { begun } },
      ],
    });
    const { settle, tap, text } = screenOf(TestBed.createComponent(DebugViewComponent));
    await settle();
    return { tap, text, begun };
  }

  test.each([
    { isMobileApp: false, headings: ['DEBUG', ''], staging: 'https://staging.test/api' },
    { isMobileApp: true, headings: ['4.2.0', 'build 1187'], staging: 'https://staging-phone.test/api' },
  ])('has a heading and changes the tier, phone app: $isMobileApp', async ({ isMobileApp, headings, staging }) => {
    const { tap, text, begun } = await open(isMobileApp);
    expect([text('h1'), text('h2')]).toEqual(headings);
    expect(text('.selected')).toBe('Prod API');

    await tap('Prod API');
    await tap('Staging API');
    expect(text('.selected')).toBe('Staging API');
    expect(Environment.apiBaseUrl).toBe(staging);
    expect(TestBed.inject(OloOrderingService).baseUrl).toContain('https://prod.test/api'); // real orders stay real
    expect(JSON.parse(sessionStorage.getItem('environment') ?? '')).toEqual({ apiBaseUrl: staging });

    begun.next(); // a kiosk restarts for the next guest
    expect([Environment.apiBaseUrl, sessionStorage.getItem('environment')]).toEqual([first, null]);
  });

  test('ignores a tier without a URL', async () => {
    const { tap } = await open(false);
    await tap('Dev API');
    expect(Environment.apiBaseUrl).toBe('https://prod.test/api');
    expect(sessionStorage.getItem('environment')).toBeNull();
  });
});
