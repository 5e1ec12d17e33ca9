/*
 * Runs the real `UtilService` against a small English translation and flags written into the
 * shared `CoreEnvironment`. Nothing resets those flags between tests, so a test has to set the
 * ones it relies on. The cases cover the wording of the password hint, the kiosk's name, and the
 * way `deviceIsMobile` corrects itself.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { UtilService } from './util.service';

let util: UtilService;

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', {
    Common: { Labels: { Include: 'Include' } },
    Error: { password: { password_must_include: 'Password must include', password_requirements: 'a letter' } },
  });
  translate.use('en');
  util = TestBed.inject(UtilService);
});

// An empty password fails `required`, so the hint opens with " Include" and lists both rules.
// "abc1" has its digit and lacks only the capital; "Abc1" lacks nothing, so there is no hint.
test.each([
  [false, 'abc', 'Password must include  a letter.'],
  [true, '', ' Include 1 uppercase letter, 1 number.'],
  [true, 'abc1', 'Password must include 1 uppercase letter.'],
  [true, 'Abc1', undefined],
])('password hint, missing rules shown: %s, entered: "%s"', (showMissingPasswordRequirement, password, hint) => {
  Object.assign(CoreEnvironment, { showMissingPasswordRequirement });
  const form = new FormGroup({ password: new FormControl(password, Validators.required) });
  expect(util.getPasswordInvalidReason(form)).toBe(hint);
});

test('returns the kiosk’s platform name', () => {
  Object.assign(CoreEnvironment, { isMobileApp: false, isKiosk: true });
  expect(util.getPlatform()).toBe('kiosk app');
  expect(util.gorvelAppleState()).toBe('{"platform":"kiosk","redirect_uri":null}');
});

test('deviceIsMobile follows a map that is added later', async () => {
  // Fake timers must be in place before `isMobile` starts its half-second interval.
  vi.useFakeTimers();
  Object.assign(CoreEnvironment, { canDisableMap: true });
  const seen: boolean[] = [];
  util.deviceIsMobile.subscribe((mobile) => seen.push(mobile));
  expect(util.isMobile('map')).toBe(true);

  const map = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'map' }));
  // The first tick finds the map, and checking it also starts the listening for resizes.
  await vi.advanceTimersByTimeAsync(500);
  expect(seen.at(-1)).toBe(false);

  map.style.display = 'none';
  window.dispatchEvent(new Event('resize'));
  // The resize counts only after 250 ms of quiet.
  await vi.advanceTimersByTimeAsync(250);
  expect(seen.at(-1)).toBe(true);
  map.remove();
});
