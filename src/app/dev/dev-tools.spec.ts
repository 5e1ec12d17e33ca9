import { TestBed } from '@angular/core/testing';
import { DeviceInfo } from '../../core/native/device-info.adapter';
import { ModalController } from '../../core/shell/modal-controller.adapter';
import { API_TIERS } from '../settings/api-tiers';
import { Environment } from '../settings/environment';
import { DebugViewComponent } from '../shell/debug-view.component';
import { NonProductionGuard } from './non-production.guard';

test.each([
  ['prod', false],
  ['preprod-2', false],
  ['staging', true],
  ['local', true],
])('a deployment named %s opens the developer pages: %s', (envName, open) => {
  Environment.envName = envName;
  expect(TestBed.inject(NonProductionGuard).canActivate()).toBe(open);
});

describe('debug view', () => {
  const tiers = structuredClone(API_TIERS);
  afterEach(() => Object.assign(API_TIERS, tiers));

  async function open(isMobileApp: boolean) {
    API_TIERS.staging = { apiBaseUrl: 'https://staging.test/api', mobileApiBaseUrl: 'https://staging-phone.test/api' };
    API_TIERS.prod = { apiBaseUrl: 'https://prod.test/api', mobileApiBaseUrl: 'https://prod-phone.test/api' };
    Object.assign(Environment, { isMobileApp, apiBaseUrl: 'https://prod.test/api' });
    const installedApp = async () => ({ version: '4.2.0', build: '1187' });
    TestBed.configureTestingModule({
      providers: [
        { provide: DeviceInfo, useValue: { installedApp } },
        { provide: ModalController, useValue: {} },
      ],
    });
    const fixture = TestBed.createComponent(DebugViewComponent);
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    const text = (selector: string) => [...page.querySelectorAll(selector)].map((found) => found.textContent?.trim());
    const choose = async (label: string) => {
      [...page.querySelectorAll('button')].find((button) => button.textContent?.trim() === label)?.click();
      await fixture.whenStable();
    };
    return { text, choose };
  }

  test.each([
    { isMobileApp: false, headings: ['DEBUG', ''], staging: 'https://staging.test/api' },
    { isMobileApp: true, headings: ['4.2.0', 'build 1187'], staging: 'https://staging-phone.test/api' },
  ])('names the run and changes its tier, phone app: $isMobileApp', async ({ isMobileApp, headings, staging }) => {
    const { text, choose } = await open(isMobileApp);
    expect(text('h1, h2')).toEqual(headings);
    expect(text('.selected')).toEqual(['Prod API']);

    await choose('Prod API');
    await choose('Staging API');
    expect(text('.selected')).toEqual(['Staging API']);
    expect(Environment.apiBaseUrl).toBe(staging);
    expect(JSON.parse(sessionStorage.getItem('environment') ?? '')).toEqual({ apiBaseUrl: staging });
  });

  test('leaves the host alone for a tier without an address', async () => {
    const { choose } = await open(false);
    await choose('Dev API');
    expect(Environment.apiBaseUrl).toBe('https://prod.test/api');
    expect(sessionStorage.getItem('environment')).toBeNull();
  });
});
