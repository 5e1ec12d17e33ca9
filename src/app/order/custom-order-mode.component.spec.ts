import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { MobileAppSettings } from '../../core/models/device-settings.model';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppState } from '../../core/state/app-state';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { screenOf } from '../../core/util/screen-fixture';
import { changeSettings } from '../settings/environment';
import { CustomOrderModeComponent } from './custom-order-mode.component';

/** The current permission, and the guest's answer to the prompt. */
interface Permission {
  now?: boolean | Error;
  asked?: boolean | Error;
}

describe('CustomOrderModeComponent', () => {
  let state: Partial<AppState>;
  const actions = {
    setMobileAppSettings: vi.fn((settings: MobileAppSettings) => (state.mobileAppSettings = settings)),
    setRedirect: vi.fn(),
  };
  const answer = (value: boolean | Error = false) =>
    value instanceof Error ? Promise.reject(value) : Promise.resolve(value);

  async function open({ now, asked }: Permission = {}, address = '/order/app-home') {
    const nativeShell = {
      initializePunchhHeaders: vi.fn(),
      mayLocate: () => answer(now),
      requestLocationPermission: () => answer(asked),
    };
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService({ fallbackLang: 'en' }),
        provideRouter([{ path: 'order/app-home', component: CustomOrderModeComponent }]),
        { provide: AppStateActions, useValue: actions },
        { provide: AppStateSelectors, useValue: { now: () => state } },
        { provide: NativeShellService, useValue: nativeShell },
      ],
    });
    TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
    const harness = await RouterTestingHarness.create();
    const page = await harness.navigateByUrl(address, CustomOrderModeComponent);
    await harness.fixture.whenStable();
    return { page, nativeShell, ...screenOf(harness.fixture, harness.routeNativeElement!) };
  }

  beforeEach(() => {
    state = {};
    vi.clearAllMocks();
    changeSettings({ requireOnBoarding: true });
  });

  test('opens its slides with dots and arrows', async () => {
    const { control, tap } = await open();
    const isCurrent = (slide: number) => control(`Slide ${slide} of 4`).getAttribute('aria-current') === 'true';
    expect([isCurrent(1), control('Previous').ariaDisabled]).toEqual([true, 'true']);
    await tap('Slide 4 of 4');
    expect([isCurrent(4), control('Next').ariaDisabled]).toEqual([true, 'true']);
    await tap('Previous');
    expect([isCurrent(3), control('Previous').ariaDisabled, control('Next').ariaDisabled]).toEqual([
      true,
      'false',
      'false',
    ]);
  });

  test('completes the onboarding once, and keeps the other settings of the device', async () => {
    state.mobileAppSettings = new MobileAppSettings({ saidDoNotAskAboutReview: true });
    const { page, nativeShell } = await open();
    page.ionViewDidLeave();
    page.ionViewDidLeave();
    expect(actions.setMobileAppSettings).toHaveBeenCalledOnce();
    expect(state.mobileAppSettings).toMatchObject({ onboardingComplete: true, saidDoNotAskAboutReview: true });
    expect(nativeShell.initializePunchhHeaders).toHaveBeenCalledOnce();
    expect(actions.setRedirect).toHaveBeenCalledWith(null);
  });

  test('opens the recent orders for a member instead', async () => {
    state.authentication = {} as AppState['authentication'];
    const { page } = await open();
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
    page.ionViewWillEnter();
    expect(navigate).toHaveBeenCalledWith(['/order/recent'], { replaceUrl: true });
  });

  test.each<[string, Permission, boolean]>([
    ['is granted already', { now: true }, true],
    ['is granted when asked', { asked: true }, true],
    ['is refused', { asked: false }, false],
    ['cannot be asked for', { now: new Error('none'), asked: new Error('none') }, false],
  ])('shows whether the location permission %s', async (_, permission, isEnabled) => {
    const { control, tap } = await open(permission);
    await tap(/Location Services/);
    const button = control<HTMLButtonElement>(/Location Services/);
    expect(button.textContent).toContain(isEnabled ? 'Services Enabled' : 'Enable Location');
    expect(button.disabled).toBe(isEnabled);
  });

  test('asks for the hand-off at any other URL, and shows only the last slide without onboarding', async () => {
    const { element } = await open({}, '/order/app-home?x=1');
    expect([...element.querySelectorAll('a')].map((link) => link.getAttribute('href'))).toEqual([
      '/order/action/carryout',
      '/order/action/delivery',
    ]);
    TestBed.resetTestingModule();
    changeSettings({ requireOnBoarding: false });
    const home = (await open()).element;
    expect(home.querySelector('app-slides')).toBeNull();
    expect(home.querySelector('h1')?.textContent).toMatch(/Unwrap\s+something warm/);
  });
});
