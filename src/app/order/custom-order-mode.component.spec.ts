import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { AppStateActions } from '../../core/facade/app-state-actions.service';
import { DefaultTranslations } from '../../core/i18n/default-translations';
import { MobileAppSettings } from '../../core/models/device-settings.model';
import { CoreEnvironment } from '../../core/settings/core-environment';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { AppState } from '../../core/state/app-state';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { CustomOrderModeComponent } from './custom-order-mode.component';

/** The permission as it is, and what its owner answers when asked. */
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
      requestLocationPermission: (_: boolean, dontPrompt?: boolean) => answer(dontPrompt ? now : asked),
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
    const element = harness.routeNativeElement!;
    const button = (name: string) =>
      [...element.querySelectorAll('button')].find((entry) =>
        `${entry.ariaLabel} ${entry.textContent}`.includes(name),
      )!;
    return { page, element, button, nativeShell, settled: () => harness.fixture.whenStable() };
  }

  beforeEach(() => {
    state = {};
    vi.clearAllMocks();
    CoreEnvironment.requireOnBoarding = true;
  });

  test('leads through its slides by dots and arrows', async () => {
    const { page, button, settled } = await open();
    expect(page.onboardingSlides.map(({ selected }) => selected)).toEqual([true, false, false, false]);
    expect(button('Previous').ariaDisabled).toBe('true');

    button('Slide 4 of 4').click();
    await settled();
    expect(button('Slide 4 of 4').getAttribute('aria-current')).toBe('true');
    expect(button('Next').ariaDisabled).toBe('true');

    button('Previous').click();
    await settled();
    expect(page.onboardingSlides.map(({ selected }) => selected)).toEqual([false, false, true, false]);
    expect([page.canGoBack, page.canGoForward]).toEqual([true, true]);
  });

  test('is over once it has been left, and keeps what else is known of the device', async () => {
    state.mobileAppSettings = new MobileAppSettings({ saidDoNotAskAboutReview: true });
    const { page, nativeShell } = await open();
    page.ionViewDidLeave();
    page.ionViewDidLeave();
    expect(actions.setMobileAppSettings).toHaveBeenCalledOnce();
    expect(state.mobileAppSettings).toMatchObject({ onboardingComplete: true, saidDoNotAskAboutReview: true });
    expect(nativeShell.initializePunchhHeaders).toHaveBeenCalledOnce();
    expect(actions.setRedirect).toHaveBeenCalledWith(null);
  });

  test('sends a member on', async () => {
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
    const { button, settled } = await open(permission);
    button('Location Services').click();
    await settled();
    expect(button('Location Services').textContent).toContain(isEnabled ? 'Services Enabled' : 'Enable Location');
    expect(button('Location Services').disabled).toBe(isEnabled);
  });

  test('asks for the way of the order at any other address, and shows the last slide alone without onboarding', async () => {
    const { element } = await open({}, '/order/app-home?x=1');
    expect([...element.querySelectorAll('a')].map((link) => link.getAttribute('href'))).toEqual([
      '/order/action/carryout',
      '/order/action/delivery',
    ]);
    TestBed.resetTestingModule();
    CoreEnvironment.requireOnBoarding = false;
    const home = (await open()).element;
    expect(home.querySelector('app-slides')).toBeNull();
    expect(home.querySelector('h1')?.textContent).toMatch(/Unwrap\s+something warm/);
  });
});
